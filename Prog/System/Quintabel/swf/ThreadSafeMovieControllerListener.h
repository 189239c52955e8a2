#pragma once

#include "swf/MovieControllerListener.h"

namespace swf {

/// Hears its events on the UI thread: at once when they are raised there, and otherwise in order during the
/// manager's next update. Raising one never waits. A queued event is dropped when its listener or its
/// controller is destroyed first.
///
/// The final class calls `breakListenerLink` in its destructor, so that no other thread reaches it half gone.
class ThreadSafeMovieControllerListener : public MovieControllerListener {
public:
    ~ThreadSafeMovieControllerListener() override;

    void handleEvent(MovieController* controller, MovieEvent event) final;
    virtual void threadSafeHandleEvent(MovieController* /*controller*/, MovieEvent /*event*/) {}

    /// Makes the calling thread the one that hears the events. Until then they are all queued.
    static void bindRpcGroupToCurrentThread();
    static bool isBoundThread();
    /// Delivers the queued events, on the calling thread.
    static void processRpcGroup();
    /// For an instance that is being destroyed.
    static void dropEventsOf(MovieController const& controller);
};

} // namespace swf
