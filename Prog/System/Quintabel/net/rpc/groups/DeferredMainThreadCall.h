#pragma once

#include "net/rpc/groups/DeferredDirectCall.h"

namespace net::rpc::groups {

/// Runs the calls of its owning thread at once and queues those of all others.
/// It has no owning thread, and so queues everything, until one is bound.
class DeferredMainThreadCall final : public DeferredDirectCall {
public:
    using DeferredDirectCall::DeferredDirectCall;

    void bindToCurrentThread() { _owningThread = thread::getCurrentThreadId(); }
    bool isOwningThread() const { return _owningThread == thread::getCurrentThreadId(); }

    void endCall(Method const& method, StreamBoth& stream) override;

private:
    std::atomic<thread::ThreadId> _owningThread = 0;
};

} // namespace net::rpc::groups
