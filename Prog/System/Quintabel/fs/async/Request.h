#pragma once

#include <atomic>
#include <cstdint>
#include <thread>

namespace fs::async {

class Driver;
class File;
class Handler;

/// One read: a slot of its driver's fixed pool, handed out by `File::readAsync`.
/// The reader starts it, and removes it exactly once. Its life cycle takes no lock.
class Request {
public:
    enum class State : uint32_t { Free = 1, Allocated, Queued, Processing, Done, Failed };

    /// Tells the handler, then hands the request to its driver.
    void start();

    /// Gives the slot back. A request that is still queued is cancelled without a word to its handler. For
    /// one that is being carried out this waits until the handler has returned, so that the handler and the
    /// destination may be freed afterwards: don't hold a lock that the handler needs. The handler itself may
    /// remove the request from `onComplete` or `onError`.
    void remove();

    State getState() const { return _state; }
    File* getFile() const { return _file; }
    Driver* getDriver() const { return _driver; }
    uint32_t getOffset() const { return _offset; }
    uint32_t getSize() const { return _size; }
    uint8_t* getDestination() const { return _destination; }
    uintptr_t getUser() const { return _user; }
    /// The progress last reported.
    uint32_t getBytesDone() const { return _bytesDone; }

    /// For the driver that carries the request out. After `complete` or `fail` it must not touch the request
    /// or its file again.
    void progress(uint32_t bytesDone);
    void complete();
    void fail();

private:
    friend class Driver;
    friend class File;

    bool _changeState(State from, State to) { return _state.compare_exchange_strong(from, to); }
    void _finish(State outcome);
    void _awaitHandler();

    std::atomic<State> _state = State::Free;
    Driver* _driver = nullptr;
    File* _file = nullptr;
    Handler* _handler = nullptr;
    uintptr_t _user = 0;
    uint32_t _offset = 0;
    uint32_t _size = 0;
    uint8_t* _destination = nullptr;
    std::atomic<uint32_t> _bytesDone = 0;

    /// The thread that is inside `onComplete` or `onError`, if any.
    std::atomic<std::thread::id> _notifyingThread;
    /// That thread's note that the handler gave the slot away. It lies on its stack, since the slot may by
    /// then serve another read.
    bool* _removedByHandler = nullptr;
};

} // namespace fs::async
