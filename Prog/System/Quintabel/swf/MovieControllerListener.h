#pragma once

#include "cstl/SafeExclusiveBDList.h"
#include "cstl/WeakHandle.h"

#include <cstdint>

namespace swf {

class MovieController;

/// Scripts use these numbers. Each play that has started ends with at most one of the other two.
enum MovieEvent : uint32_t {
    /// Comes before the range is set.
    MovieEvent_AnimationStarted = 0,
    /// The range has ended by itself.
    MovieEvent_AnimationStopped = 1,
    /// By another play, by `stop`, or by the end of the instance.
    MovieEvent_AnimationInterrupted = 2,
};

/// Hears how the plays that it was given to go. It is called on the thread that raises the event, so the
/// loading screen's movie needs a `ThreadSafeMovieControllerListener`.
///
/// A handler may play again, destroy the listener, or destroy the controller's instance.
class MovieControllerListener : public cstl::HandleTarget<MovieControllerListener> {
public:
    MovieControllerListener() = default;
    MovieControllerListener(MovieControllerListener const&) = delete;
    MovieControllerListener& operator=(MovieControllerListener const&) = delete;
    virtual ~MovieControllerListener() { breakListenerLink(); }

    virtual void handleEvent(MovieController* /*controller*/, MovieEvent /*event*/) {}

    /// Leaves all its controllers, which play on, without an event.
    void breakListenerLink();

private:
    friend MovieController;

    cstl::SafeExclusiveBDList<MovieController, MovieControllerListener> _controllers;
};

} // namespace swf
