#pragma once

#include "cstl/RingDequePooled.h"
#include "cstl/Singleton.h"
#include "game/net/http/AsyncRequest.h"
#include "game/net/http/AsyncRequestEvent.h"

#include <memory>

namespace net::http {

/// Sends the game's HTTP requests, one at a time and in order, on a worker thread that exists only while
/// there is work. The UI thread creates and destroys it; any thread may add.
class AsyncSendQueue final : public cstl::Singleton<AsyncSendQueue> {
public:
    /// So many requests can wait, beside the one being sent.
    explicit AsyncSendQueue(uint32_t capacity);

    /// Breaks off the request in flight, and abandons it and those that wait.
    ~AsyncSendQueue();

    /// Both stay the caller's, and must live until the event has been called.
    void add(AsyncRequest& request, AsyncRequestEvent& event);

    /// `add` on the one instance. While there is none, the request is refused.
    static void submit(AsyncRequest& request, AsyncRequestEvent& event);

    /// Returns once nothing waits, nothing is in flight and no event is running. Not for events to call.
    void waitAll();
    /// The same, between two lines in the log.
    void waitPending();

private:
    class ASQThreadObject;

    struct Entry {
        AsyncRequest* request;
        AsyncRequestEvent* event;
    };

    static void _reject(Entry entry, AsyncRequest::Outcome outcome);

    bool push(Entry entry);
    bool _ensureWorker();

    void run();
    /// Nothing when the worker is to end.
    std::optional<Entry> _takeNext();
    /// False when the queue is stopping, and keeps the entry for its destructor.
    bool _leaveCurrent();

    core::DriverPtr const _driver;

    thread::CriticalSection _lock;
    thread::Condition _becameIdle;
    cstl::RingDequePooled<Entry> _waiting;
    std::optional<Entry> _current;
    std::unique_ptr<ASQThreadObject> _worker;
    /// False from the moment at which the worker decides to end.
    bool _isWorking = false;
    bool _isStopping = false;
};

} // namespace net::http
