/*
 * Keeps requests in a list and has a worker thread send them. `add` puts an entry in under the
 * lock and starts a worker when none runs; the worker goes round through `_takeNext`, the sending,
 * `_endFlight`, the event and `_leaveCurrent`, until the list is empty or the queue is stopping.
 * The lock guards the list, the current entry and the plain flags, but is not held while a request
 * is sent or an event is called, so an event may itself add requests. The current entry stays in
 * the list meanwhile, so a repeated request keeps its place.
 */
#include "game/net/http/AsyncSendQueue.h"

#include "game/net/http/EndingWait.h"
#include "net/core/drivers/PosixTcp.h"
#include "ovs/Log.h"
#include "thread/Clock.h"
#include "thread/ThreadObject.h"

#include <algorithm>

namespace net::http {
namespace {

using Outcome = AsyncRequest::Outcome;

constexpr uint32_t workerStackBytes = 128 * 1024;

core::DriverPtr createDriver() {
    // The reader thread may still hold earlier requests' links when the next one connects.
    constexpr uint32_t linkCount = 64;
    return core::drivers::createPosixTcpClient(/*threaded=*/true, linkCount, /*defaultPort=*/0,
                                               /*bufferSize=*/0, /*noDelay=*/false, core::getDefaultPool());
}

} // namespace

class AsyncSendQueue::ASQThreadObject final : public thread::ThreadObject {
public:
    explicit ASQThreadObject(AsyncSendQueue& queue)
        : ThreadObject(thread::Priority::current(), thread::StackSize(workerStackBytes)), _queue(queue) {}
    // Waits here and not in the base class, because `run` uses `_queue`, which is gone once this
    // destructor has ended.
    ~ASQThreadObject() override { wait(); }

private:
    void run() override { _queue.run(); }

    AsyncSendQueue& _queue;
};

AsyncSendQueue::AsyncSendQueue(uint32_t capacity) : _driver(createDriver()), _capacity(capacity) {}

AsyncSendQueue::~AsyncSendQueue() {
    {
        thread::ScopedLock const lock(_lock);
        _isStopping = true;
        _changed.signalAll();
        // `_current` may be dereferenced only while this is set: otherwise it may be the end of
        // the list, or its event may already have destroyed the request.
        if (_isInFlight) {
            abort(*_current->request);
        }
    }
    // Joins the worker. The lock must be free by now, since the worker takes it in `_endFlight`
    // and `_takeNext` before it can end.
    _worker.reset();

    for (Entry const& entry : _entries) {
        entry.event->onAbandoned();
    }
}

void AsyncSendQueue::add(AsyncRequest& request, AsyncRequestEvent& event) {
    Entry const entry{&request, &event};
    if (!request.endpoint().isValid()) {
        OVS_LOG_ERROR(requestLogChannel) << "Refused a request with a missing or malformed host or path";
        _reject(entry, Outcome::Invalid);
    } else if (!push(entry)) {
        _reject(entry, Outcome::Refused);
    }
}

void AsyncSendQueue::submit(AsyncRequest& request, AsyncRequestEvent& event) {
    if (AsyncSendQueue* const queue = instance()) {
        queue->add(request, event);
    } else {
        OVS_LOG_ERROR(requestLogChannel) << "Failed to add async request cause there is no queue";
        _reject({&request, &event}, Outcome::Refused);
    }
}

// Calls the event on the caller's own thread, before `add` or `submit` returns. The entry never
// was in the list, so the event's answer whether to keep it has no effect.
void AsyncSendQueue::_reject(Entry entry, Outcome outcome) {
    entry.request->_outcome = outcome;
    entry.event->onDone(true);
}

bool AsyncSendQueue::push(Entry entry) {
    thread::ScopedLock const lock(_lock);
    // The current entry takes no waiting place. With a capacity of 2 and three entries, one of
    // them current, two are waiting and the next is refused.
    size_t const waitingCount = _entries.size() - (_current != _entries.end() ? 1 : 0);
    if (waitingCount >= _capacity) {
        OVS_LOG_ERROR(requestLogChannel) << "Failed to add async request cause queue is full";
        return false;
    }
    // A stopping queue starts no worker, but still takes the entry, which is then left for the
    // destructor to abandon.
    if (!_isStopping && !_ensureWorker()) {
        OVS_LOG_ERROR(requestLogChannel) << "Failed to add async request cause nothing can send it";
        return false;
    }
    entry.request->_addTime = timer::getMicroseconds();
    _entries.push_back(entry);
    _changed.signalAll();
    return true;
}

// Needs the lock held by the caller. A new worker first blocks on it in `_takeNext`, so it can't
// find the list empty and end before `push` has added the entry.
bool AsyncSendQueue::_ensureWorker() {
    if (!_isWorking && _driver) {
        // The last worker needs the lock no more, so it can be waited for here.
        _worker = std::make_unique<ASQThreadObject>(*this);
        _isWorking = _worker->start();
    }
    return _isWorking;
}

bool AsyncSendQueue::waitAll() {
    return waitUnlessEnding([this](uint32_t milliseconds) {
        thread::ScopedLock const lock(_lock);
        return _changed.waitFor(_lock, milliseconds, [this] { return !_isWorking; });
    });
}

void AsyncSendQueue::waitPending() {
    constexpr char const* logChannel = "net::http::AsyncSendQueue";
    OVS_LOG_REPORT(logChannel) << "Waiting for old send requests to proceed";
    waitAll();
    OVS_LOG_REPORT(logChannel) << "all requests are done";
}

void AsyncSendQueue::abort(AsyncRequest& request) {
    request.abort();
    _driver->asStringAddressableDriver()->cancelConnects();
}

// The lost server is remembered only as long as this worker lives; the next worker tries that
// server afresh.
void AsyncSendQueue::run() {
    std::string lostServer;
    while (_takeNext()) {
        AsyncRequest& request = *_current->request;
        std::string const& server = request.endpoint().address();
        if (server == lostServer) {
            request._outcome = Outcome::GivenUp;
        } else {
            request.send(*_driver, _isHurried);
        }
        if (request.outcome() == Outcome::GivenUp && !request._hasReachedServer) {
            // Its other requests would only show the connection-lost dialog one after the other.
            lostServer = server;
        }
        if (_endFlight()) {
            // The outcome is read before the event runs. Afterwards the request and the event may
            // be gone, so `_leaveCurrent` touches only the list node.
            _leaveCurrent(_current->event->onDone(request.outcome() != Outcome::Answered));
        }
    }
}

bool AsyncSendQueue::_takeNext() {
    thread::ScopedLock const lock(_lock);
    auto const hasNext = [this] { return _isStopping || (_current = _findNext()) != _entries.end(); };
    while (!_isStopping && !_entries.empty()) {
        // The wait is cut into pauses because nothing signals when a resting request becomes due.
        // `hasNext` is also true for a stopping queue, without choosing an entry, hence the second
        // test.
        _isInFlight = _changed.waitFor(_lock, AsyncRequest::pauseMs, hasNext) && !_isStopping;
        if (_isInFlight) {
            return true;
        }
    }
    // Cleared under the same lock as the last look at the list, so a concurrent `push` either is
    // seen by this worker or starts a new one.
    _isWorking = false;
    _changed.signalAll();
    return false;
}

// Of the entries that may go now, takes the one with the lowest turn. Equal turns go to the
// earlier entry, since a later one must be strictly lower: turns 5, 3, 3 give the second.
AsyncSendQueue::Entries::iterator AsyncSendQueue::_findNext() {
    auto next = _entries.end();
    auto const isSooner = [&](Entry const& entry) {
        // In a hurry all keep their places, since a slowed one's last attempt may spare the others theirs.
        return next == _entries.end() || (!_isHurried && entry.request->turn() < next->request->turn());
    };
    for (auto entry = _entries.begin(); entry != _entries.end(); ++entry) {
        if (!_mustWait(entry) && isSooner(*entry)) {
            next = entry;
        }
    }
    return next;
}

bool AsyncSendQueue::_mustWait(Entries::iterator entry) {
    AsyncRequest const& request = *entry->request;
    // Looks backwards from the entry for the nearest earlier one to the same server. For A1, B1,
    // A2 the search from A2 passes B1 and finds A1, which alone decides whether A2 is held back.
    auto const before =
        std::find_if(std::reverse_iterator(entry), _entries.rend(), [&](Entry const& earlier) {
            return earlier.request->endpoint().address() == request.endpoint().address();
        });
    return !request.isDue() || (before != _entries.rend() && before->request->holdsBack(request));
}

bool AsyncSendQueue::_endFlight() {
    thread::ScopedLock const lock(_lock);
    // From here on the destructor won't abort the request, which the event is free to destroy.
    _isInFlight = false;
    return !_isStopping;
}

void AsyncSendQueue::_leaveCurrent(AsyncRequestEvent::Next next) {
    thread::ScopedLock const lock(_lock);
    if (next == AsyncRequestEvent::Next::Forget) {
        _entries.erase(_current);
    }
    _current = _entries.end();
}

} // namespace net::http
