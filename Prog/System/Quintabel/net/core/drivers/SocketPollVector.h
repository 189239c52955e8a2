#pragma once

#include <array>
#include <cstddef>
#include <poll.h>

namespace net::core::drivers {

/// Lets one thread end another's wait in a SocketPollVector. A signal is remembered until a wait has seen it.
class PollWaker {
public:
    PollWaker();
    ~PollWaker();
    PollWaker(PollWaker const&) = delete;
    PollWaker& operator=(PollWaker const&) = delete;

    bool ok() const { return _descriptor != -1; }
    void signal() const;

private:
    friend class SocketPollVector;

    void _clear() const;

    int _descriptor;
};

/// The sockets that one wait watches, each with a pointer of the caller's. For one thread at a time.
class SocketPollVector {
public:
    static constexpr size_t capacity = 64;
    using Users = std::array<void*, capacity>;

    /// Both log an error and change nothing when the vector is full, or lacks the socket.
    void pushBack(int descriptor, void* user);
    void eraseFast(int descriptor);

    size_t size() const { return _count; }

    /// Waits until a socket is readable or has failed, the time is up or `waker` is signalled.
    /// Gives the number of such sockets and puts their pointers into `ready`, in the vector's order.
    /// A wait that fails is logged, and gives -1 with errno set.
    int poll(int milliseconds, Users& ready, PollWaker const* waker = nullptr);

private:
    pollfd _records[capacity + 1]; ///< the waker follows the sockets
    Users _users;
    size_t _count = 0;
};

} // namespace net::core::drivers
