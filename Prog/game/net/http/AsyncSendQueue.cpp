#include "game/net/http/AsyncSendQueue.h"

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
                                               /*bufferSize=*/0,
                                               /*noDelay=*/false, core::getDefaultPool());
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
        if (_current) {
            _current->request->abort();
            _driver->asStringAddressableDriver()->cancelConnects();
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

void AsyncSendQueue::waitAll() {
    thread::ScopedLock const lock(_lock);
    _becameIdle.wait(_lock, [this] { return !_isWorking; });
}

void AsyncSendQueue::waitPending() {
    constexpr char const* logChannel = "net::http::AsyncSendQueue";
    OVS_LOG_REPORT(logChannel) << "Waiting for old send requests to proceed";
    waitAll();
    OVS_LOG_REPORT(logChannel) << "all requests are done";
}

void AsyncSendQueue::run() {
    while (std::optional<Entry> const entry = _takeNext()) {
        entry->request->send(*_driver);
        if (_leaveCurrent()) {
            entry->event->onDone(entry->request->outcome() != Outcome::Answered);
        }
    }
}

std::optional<AsyncSendQueue::Entry> AsyncSendQueue::_takeNext() {
    thread::ScopedLock const lock(_lock);
    if (_isStopping || _waiting.empty()) {
        _isWorking = false;
        _becameIdle.signalAll();
        return std::nullopt;
    }
    _current = _waiting.front();
    _waiting.pop_front();
    return _current;
}

bool AsyncSendQueue::_leaveCurrent() {
    thread::ScopedLock const lock(_lock);
    if (!_isStopping) {
        _current.reset();
    }
    return !_isStopping;
}

} // namespace net::http
