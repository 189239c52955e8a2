#pragma once

namespace net::http {

/// Hears the end of a request's attempt. Each `AsyncSendQueue::add` leads to one last call of one of the two,
/// after which the queue has forgotten both the request and the event: that call may destroy them.
class AsyncRequestEvent {
public:
    enum class Next {
        Forget,
        Repeat, ///< make another attempt, which has the request's old place
    };

    virtual ~AsyncRequestEvent() = default;

    /// On the queue's worker, or inside `add` for a request that is not accepted. The request's outcome tells
    /// why it has failed; only `Failed` may be repeated.
    virtual Next onDone(bool failed) = 0;

    /// The queue is being destroyed, on that thread. Nobody wants the result any more.
    virtual void onAbandoned() = 0;
};

} // namespace net::http
