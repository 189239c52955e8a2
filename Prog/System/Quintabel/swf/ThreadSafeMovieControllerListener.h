#pragma once

#include "net/rpc/Addressable.h"
#include "net/rpc/groups/DeferredMainThreadCall.h"
#include "swf/InstanceLife.h"
#include "swf/MovieControllerListener.h"

namespace swf {

/// Hears its events on the UI thread: at once when they are raised there, and otherwise in order during the
/// manager's next update. Raising one never waits. A queued event is dropped when its listener or its
/// controller is destroyed first.
///
/// The final class calls `breakListenerLink` in its destructor, so that no other thread reaches it half gone.
class ThreadSafeMovieControllerListener : public MovieControllerListener,
                                          public net::rpc::Addressable<ThreadSafeMovieControllerListener> {
public:
    /// How many living listeners may have had an event from another thread. The others are not limited.
    static constexpr uint32_t maxQueuingListeners = 1024;

    ~ThreadSafeMovieControllerListener() override;

    void handleEvent(MovieController* controller, MovieEvent event) final;
    virtual void threadSafeHandleEvent(MovieController* /*controller*/, MovieEvent /*event*/) {}

    /// Makes the calling thread the one that hears the events. Until then they are all queued.
    static void bindRpcGroupToCurrentThread() { _rpcGroup.bindToCurrentThread(); }
    static bool isBoundThread() { return _rpcGroup.isOwningThread(); }
    /// Delivers the queued events, on the calling thread.
    static void processRpcGroup() { _rpcGroup.processCalls(); }

private:
    using CallGroup = net::rpc::groups::DeferredMainThreadCall;

    void preThreadSafeHandleEvent(net::rpc::RawPointer<MovieController> controller, MovieEvent event,
                                  uint32_t request, cstl::RefPtr<InstanceLife> const& life);

    static CallGroup _rpcGroup;

    RPC_METHOD(preThreadSafeHandleEvent);
};

} // namespace swf
