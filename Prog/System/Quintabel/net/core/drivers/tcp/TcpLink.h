#pragma once

#include "net/core/detail/ContainedGenericLink.h"
#include "net/core/socketApi.h"

namespace net::core::drivers {

/// One TCP connection.
///
/// Ending it ends the sending, but the descriptor is closed only after the last use. So whoever holds a use
/// can read and write without a lock and never meets a descriptor that has been given to somebody else.
class TcpLink final : public detail::ContainedGenericLink {
public:
    /// How long a new link waits for its first processor or send before it is read all the same.
    static constexpr int64_t listenerGraceMicroseconds = 1'000'000;

    explicit TcpLink(Driver& driver) : ContainedGenericLink(driver) {}

    /// Makes a claimed link the owner of a connected socket. It is not read before allowReading().
    void open(int descriptor);
    void allowReading();

    /// For the reader, which holds no use: whether the socket may be read yet, and which one to watch.
    /// A stale answer costs no more than an idle read().
    bool isReadable() const;
    int descriptor() const { return _descriptor; }

    /// The caller of these two holds a use.
    void read(std::span<std::byte> buffer);
    void write(socketApi::GatherList const& packet);

    void disconnect() override { _end("disconnect()", LinkState::Disconnected); }
    int describe(char* text, size_t size) const override;
    bool canSendAtOnce() const override;
    void startReceiving() override;

private:
    void retire() override;
    void reset() override;

    void _end(char const* reason, LinkState endState);
    void _wakeReader() const;

    std::atomic<int> _descriptor = socketApi::invalidSocket;
    std::atomic<bool> _isReadingAllowed = false;
    std::atomic<bool> _hasListener = false;
    std::atomic<int64_t> _graceEnd = 0;

    /// Keeps the pieces of one packet together when several threads send.
    mutable thread::CriticalSection _writeLock;
    std::atomic<bool> _hasFailedWrite = false;
};

} // namespace net::core::drivers
