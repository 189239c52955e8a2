#pragma once

#include "crt/ext/DisplayDescription.h"
#include "cstl/Event.h"

/// The shell: it runs the platform application and drives a program through five callbacks. Everything is for
/// the UI thread unless it says otherwise.
///
/// The shell calls display set-up, creates the graphics device, and calls init. While the application is in
/// the foreground, each frame is update, then render and present. Term is called once if init was.
namespace crt::ext::main {

using InitCallback = bool (*)();
using TermCallback = void (*)();
using UpdateCallback = void (*)(float seconds);
using RenderCallback = void (*)();
using DisplayCallback = void (*)(DisplayDescription* display);

// An empty slot is skipped. The result of init is ignored: a program that can't go on requests termination.
void setInitCallback(InitCallback callback);
void setTermCallback(TermCallback callback);
void setUpdateCallback(UpdateCallback callback);
void setRenderCallback(RenderCallback callback);
void setDisplayCallback(DisplayCallback callback);
RenderCallback getRenderCallback();

/// Runs the application until it ends. The result is the process's exit status: the reason given to
/// `requestTermination`, or a failure when the application couldn't start.
int extMain();

/// Ends the application after the running callback; no further frame starts. The first failure is the reason
/// that counts. Any thread.
void requestTermination(int reason);

/// Whether the application is about to end, whoever has asked for that; so whatever blocks the UI thread can
/// give up. Any thread.
bool isTerminationRequested();

/// A frame that comes sooner sleeps out the rest, and is told exactly this period. 0, the default, sets none.
void setMinimumFramePeriod(float seconds);

/// For a frame that loads: what it takes, up to the end of its picture, is no time for the next one. So what
/// it has put on the screen is seen from the beginning.
void restartFrameClock();

/// While this is on and the application is in the foreground, a thread of its own calls the render callback
/// and presents, without pause; the UI thread may still upload textures. Switching off waits for that thread.
void setAsyncRendering(bool enabled);

/// True while the UI thread waits for the render thread to end. A render callback that waits for something
/// the UI thread holds must give up then. Any thread.
bool isRenderThreadStopping();

struct ShutdownReason {
    int code = 0;
};

/// For a system that wants the program gone; this platform just terminates the application instead.
extern cstl::Event1<ShutdownReason const&, cstl::PolicyMultithreadCriticalSection> shutdownEvent;

/// Fired while the GL resources exist: after they are reloaded, and before they are unloaded. The
/// application's first appearance counts as coming to the foreground.
extern cstl::Event0<cstl::PolicyMultithreadCriticalSection> becomeForegroundEvent;
extern cstl::Event0<cstl::PolicyMultithreadCriticalSection> becomeBackgroundEvent;

namespace detail {

/// Tells whether another application has taken the sound hardware; this platform never reports that.
extern cstl::Event1<bool, cstl::PolicyMultithreadCriticalSection> soundInterruptionEvent;

} // namespace detail
} // namespace crt::ext::main
