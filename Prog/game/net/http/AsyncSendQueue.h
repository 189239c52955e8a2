#pragma once

#include "cstl/Singleton.h"
#include "game/net/http/AsyncRequest.h"
#include "game/net/http/AsyncRequestEvent.h"

#include <list>
#include <memory>

namespace net::http {

/// Sends the game's HTTP requests, one at a time, on a worker thread that exists only while there is work.
/// The UI thread creates and destroys it; any thread may add.
///
/// Those that aren't slowed down go first, in their order. The slowed ones take turns, the longest wait
/// first, and after five seconds newer requests don't pass them any more.
///
/// The requests to one server keep their order, however often one is repeated; only downloads don't wait.
/// But once the server has taken a request three times, and not answered, the next one may pass, right after
/// the latest attempt. If it fails too, it rests for two seconds before it may pass again.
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
    /// five seconds, and one that was slowed down after one more attempt. If that can't even reach the
    /// server, its other requests are given up too.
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

    using Entries = std::list<Entry>;

    static void _reject(Entry entry, AsyncRequest::Outcome outcome);

    bool push(Entry entry);
    bool _ensureWorker();

    void run();
    /// Waits until there is a request to send, and makes it the current one. False when the worker is to end.
    bool _takeNext();
    Entries::iterator _findNext();
    bool _mustWait(Entries::iterator entry);
    /// False when the queue is stopping, whose destructor then sees to the request.
    bool _endFlight();
    void _leaveCurrent(AsyncRequestEvent::Next next);

    core::DriverPtr const _driver;

    thread::CriticalSection _lock;
    /// A request was added, or the worker or the queue is about to end.
    thread::Condition _changed;
    /// In the order in which they were added, with the current one in its place.
    Entries _entries;
    Entries::iterator _current = _entries.end();
    /// Whether the current request is being sent, and its event not yet called.
    bool _isInFlight = false;
    uint32_t const _capacity;
    std::unique_ptr<ASQThreadObject> _worker;
    /// False from the moment at which the worker decides to end.
    bool _isWorking = false;
    bool _isStopping = false;
    std::atomic<bool> _isHurried = false;
};

} // namespace net::http
