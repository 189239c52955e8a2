/*
 * Makes a queued request blocking by waiting on an event that lives on the sender's stack. Both
 * endings of a request, done or abandoned, post it, so the sender always wakes.
 */
#include "game/net/http/SyncRequest.h"

#include "game/net/http/AsyncSendQueue.h"
#include "game/net/http/EndingWait.h"
#include "thread/CountedCondition.h"

namespace net::http {
namespace {

class DoneEvent final : public AsyncRequestEvent {
public:
    // Widened before the multiplication, which would overflow 32 bits from 4,294,968 milliseconds
    // on.
    bool waitFor(uint32_t milliseconds) { return _done.timedWait(uint64_t{milliseconds} * 1000); }
    void wait() { _done.wait(); }

private:
    Next onDone(bool) override {
        _done.post();
        return Next::Forget;
    }
    void onAbandoned() override { _done.post(); }

    thread::CountedCondition _done;
};

} // namespace

bool SyncRequest::sendAndWait() {
    AsyncSendQueue* const queue = AsyncSendQueue::instance();
    if (queue && !queue->waitAll()) {
        return false;
    }
    DoneEvent event;
    AsyncSendQueue::submit(_request, event);
    if (!waitUnlessEnding([&](uint32_t milliseconds) { return event.waitFor(milliseconds); })) {
        queue->abort(_request);
        // The queue still points to the event and the request, so this must not return before the
        // event has been called, however long the abort takes.
        event.wait();
    }
    return _request.outcome() == AsyncRequest::Outcome::Answered;
}

} // namespace net::http
