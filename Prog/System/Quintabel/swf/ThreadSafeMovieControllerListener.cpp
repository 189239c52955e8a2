#include "swf/ThreadSafeMovieControllerListener.h"

#include "swf/MovieController.h"

namespace swf {
namespace {

/// The events that don't fit are kept in the default pool.
std::byte rpcGroupBuffer[1024];

} // namespace

ThreadSafeMovieControllerListener::CallGroup ThreadSafeMovieControllerListener::_rpcGroup(maxQueuingListeners,
                                                                                          rpcGroupBuffer);

ThreadSafeMovieControllerListener::~ThreadSafeMovieControllerListener() {
    breakListenerLink();
    detach();
}

void ThreadSafeMovieControllerListener::handleEvent(MovieController* controller, MovieEvent event) {
    if (isBoundThread()) {
        threadSafeHandleEvent(controller, event);
        return;
    }
    // The group is joined only now, because scripts leave any number of listeners to the collector.
    if (group() || attach(&_rpcGroup)) {
        // Nobody drains the group while the loading screen is up.
        CallGroup::NoWaitScope const noWait(_rpcGroup);
        rpc_preThreadSafeHandleEvent(controller, event, controller->_latestRequest,
                                     controller->getInstanceLife());
    }
}

void ThreadSafeMovieControllerListener::preThreadSafeHandleEvent(
    net::rpc::RawPointer<MovieController> controller, MovieEvent event, uint32_t request,
    cstl::RefPtr<InstanceLife> const& life) {
    if (!life->isOver) {
        controller->_raiseLate(this, event, request);
    }
}

} // namespace swf
