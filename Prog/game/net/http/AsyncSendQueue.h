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

    // These return once nothing waits, nothing is in flight and no event is running. False when the
    // application ends first. Not for events to call.

    bool waitAll();
    /// Waits between two lines in the log.
    void waitPending();

    /// While this is on, nothing goes on for ever: a request is given up when its server says nothing for
    /// five seconds, and one that was slowed down gets one more attempt at most.
    void setHurried(bool isHurried) { _isHurried = isHurried; }

    /// Breaks off the request, which then fails soon. Only for an application that is ending: no later
    /// request can connect.
    void abort(AsyncRequest& request);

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
    /// Waits for a request that is due. Nothing when the worker is to end.
    std::optional<Entry> _takeNext();
    /// Makes the first request that is due the current one. Those before it go behind the others.
    bool _takeDue();
    /// False when the queue is stopping, and keeps the entry for its destructor.
    bool _leaveCurrent();

    core::DriverPtr const _driver;

    thread::CriticalSection _lock;
    /// A request was added, or the worker or the queue is about to end.
    thread::Condition _changed;
    cstl::RingDequePooled<Entry> _waiting;
    std::optional<Entry> _current;
    std::unique_ptr<ASQThreadObject> _worker;
    /// False from the moment at which the worker decides to end.
    bool _isWorking = false;
    bool _isStopping = false;
    std::atomic<bool> _isHurried = false;
};

} // namespace net::http
