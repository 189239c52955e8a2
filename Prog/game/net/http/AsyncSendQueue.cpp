#include "game/net/http/AsyncSendQueue.h"

#include "game/net/http/EndingWait.h"
#include "net/core/drivers/PosixTcp.h"
#include "ovs/Log.h"
#include "thread/ThreadObject.h"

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
    ~ASQThreadObject() override { wait(); }

private:
    void run() override { _queue.run(); }

    AsyncSendQueue& _queue;
};

AsyncSendQueue::AsyncSendQueue(uint32_t capacity) : _driver(createDriver()) {
    _waiting.setCapacity(capacity);
}

AsyncSendQueue::~AsyncSendQueue() {
    {
        thread::ScopedLock const lock(_lock);
        _isStopping = true;
        _changed.signalAll();
        if (_current) {
            abort(*_current->request);
        }
    }
    _worker.reset();

    if (_current) {
        _current->event->onAbandoned();
    }
    for (; !_waiting.empty(); _waiting.pop_front()) {
        _waiting.front().event->onAbandoned();
    }
}

void AsyncSendQueue::add(AsyncRequest& request, AsyncRequestEvent& event) {
    Entry const entry{&request, &event};
    if (!request.endpoint().isValid()) {
        OVS_LOG_ERROR(requestLogChannel) << "Refused a request with a missing or malformed host or path";
        _reject(entry, Outcome::Invalid);
    } else if (request._isSlow && _isHurried) {
        _reject(entry, Outcome::GivenUp);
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

void AsyncSendQueue::_reject(Entry entry, Outcome outcome) {
    entry.request->_outcome = outcome;
    entry.event->onDone(true);
}

bool AsyncSendQueue::push(Entry entry) {
    thread::ScopedLock const lock(_lock);
    if (_waiting.full()) {
        OVS_LOG_ERROR(requestLogChannel) << "Failed to add async request cause queue is full";
        return false;
    }
    if (!_isStopping && !_ensureWorker()) {
        OVS_LOG_ERROR(requestLogChannel) << "Failed to add async request cause nothing can send it";
        return false;
    }
    _changed.signalAll();
    return _waiting.push_back(entry);
}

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

void AsyncSendQueue::run() {
    while (std::optional<Entry> const entry = _takeNext()) {
        entry->request->send(*_driver, _isHurried);
        if (_leaveCurrent()) {
            entry->event->onDone(entry->request->outcome() != Outcome::Answered);
        }
    }
}

std::optional<AsyncSendQueue::Entry> AsyncSendQueue::_takeNext() {
    thread::ScopedLock const lock(_lock);
    while (!_isStopping && !_waiting.empty()) {
        if (_changed.waitFor(_lock, AsyncRequest::pauseMs, [this] { return _isStopping || _takeDue(); }) &&
            !_isStopping) {
            return _current;
        }
    }
    _isWorking = false;
    _changed.signalAll();
    return std::nullopt;
}

bool AsyncSendQueue::_takeDue() {
    for (uint32_t left = _waiting.size(); left > 0; --left) {
        Entry const entry = _waiting.front();
        _waiting.pop_front();
        if (entry.request->isDue()) {
            _current = entry;
            return true;
        }
        _waiting.push_back(entry);
    }
    return false;
}

bool AsyncSendQueue::_leaveCurrent() {
    thread::ScopedLock const lock(_lock);
    if (!_isStopping) {
        _current.reset();
    }
    return !_isStopping;
}

} // namespace net::http
