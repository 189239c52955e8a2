#include "game/net/http/SyncRequest.h"

#include "game/net/http/AsyncSendQueue.h"
#include "thread/CountedCondition.h"

namespace net::http {
namespace {

class DoneEvent final : public AsyncRequestEvent {
public:
    /// Whether the request was answered.
    bool wait() {
        _done.wait();
        return !_failed;
    }

private:
    void onDone(bool failed) override {
        _failed = failed;
        _done.post();
    }

    void onAbandoned() override { onDone(true); }

    thread::CountedCondition _done;
    bool _failed = false;
};

} // namespace

bool SyncRequest::sendAndWait() {
    if (AsyncSendQueue* const queue = AsyncSendQueue::instance()) {
        queue->waitAll();
    }
    DoneEvent event;
    AsyncSendQueue::submit(_request, event);
    return event.wait();
}

} // namespace net::http
