/*
 * Carries a program's callbacks through start, stays in the foreground, frames and stop. The
 * render thread can exist only while it is wanted and the application is in the foreground. While
 * it exists, runFrame just updates, and the thread draws and presents in a loop of its own.
 */
#include "shell/LoopHandler.h"

#include "cstl/Saturate.h"
#include "ovs/Log.h"
#include "platform/app/App.h"
#include "trace/Tracer.h"

#include <cstdlib>

namespace crt::ext::main::detail {
namespace {

// The render callback runs on this stack too when rendering is asynchronous.
constexpr uint32_t renderThreadStackBytes = 128 * 1024;

} // namespace

void LoopHandler::start(DisplayDescription display) {
    if (callbacks.display) {
        // The callback edits this function's own copy, which then goes to the device, so it must
        // run before the graphics start.
        callbacks.display(&display);
    }
    if (!_graphics.start(display)) {
        OVS_LOG_ERROR(logChannel) << "some manager is not initialized!";
        requestTermination(EXIT_FAILURE);
        // With _initCalled still false, stop will skip term but still stop the graphics.
        return;
    }
    _initCalled = true;
    if (callbacks.init) {
        callbacks.init();
    }
}

void LoopHandler::stop() {
    _inForeground = false;
    // The render thread has to be gone before term, since its callback may use what term frees.
    _updateRenderThread();
    if (std::exchange(_initCalled, false) && callbacks.term) {
        callbacks.term();
    }
    // Cleared after term, so that a later run doesn't inherit the wish.
    _asyncRenderingWanted = false;
    _graphics.stop();
}

void LoopHandler::enterForeground() {
    if (_terminating) {
        return;
    }
    // Resources come back first, for the event's handlers and for the render thread, which may
    // start below.
    _graphics.resume();
    becomeForegroundEvent.emit();
    _inForeground = true;
    _updateRenderThread();
    // Drops the time spent in the background, which would otherwise count as part of the first
    // frame.
    _frameClock.lap();
}

void LoopHandler::enterBackground() {
    // Does nothing unless a stay in the foreground is open, so the event fires once for each stay.
    if (!std::exchange(_inForeground, false)) {
        return;
    }
    // Ends drawing before the resources go, and gives the UI thread its drawing context back.
    _updateRenderThread();
    becomeBackgroundEvent.emit();
    _graphics.suspend();
}

void LoopHandler::runFrame() {
    if (_terminating) {
        return;
    }
    float const elapsed = _waitForFrame();
    if (callbacks.update) {
        callbacks.update(elapsed);
    }
    // The update may have failed, or have shown a message box behind which the application left the
    // foreground.
    if (!_renderThread && !_terminating && _inForeground) {
        _renderAndPresent();
    }
    if (std::exchange(_frameClockRestarts, false)) {
        _frameClock.lap();
    }
}

// Returns the seconds to hand to update. With a period of 0.02 s and 15000 microseconds gone, it
// sleeps 5000 and returns 0.02 exactly, however long the sleep really took. With a period of 0 it
// never sleeps and returns the measured lap.
float LoopHandler::_waitForFrame() {
    auto const period = cstl::saturate<int64_t>(_minimumFramePeriod * 1e6f);
    int64_t const early = period - _frameClock.microsecondsInLap();
    if (early <= 0) {
        return _frameClock.lap();
    }
    thread::sleepMicroseconds(early);
    _frameClock.lap();
    return _minimumFramePeriod;
}

void LoopHandler::_renderAndPresent() {
    _graphics.beginFrame();
    // Read once, because the UI thread may replace the callback between the test and the call.
    if (RenderCallback const render = callbacks.render) {
        render();
    }
    tq::trace::NamedScope const profile("present");
    _graphics.present();
}

void LoopHandler::setAsyncRendering(bool enabled) {
    _asyncRenderingWanted = enabled;
    _updateRenderThread();
}

void LoopHandler::_updateRenderThread() {
    bool const shouldRun = _asyncRenderingWanted && _inForeground;
    if (shouldRun && !_renderThread) {
        _startRenderThread();
    } else if (!shouldRun && _renderThread) {
        _stopRenderThread();
    }
}

void LoopHandler::_startRenderThread() {
    // Must precede the start, so that the drawing context is free when the new thread enters it.
    _graphics.lendToRenderThread();
    _renderThread.emplace(static_cast<Runnable*>(this), thread::Priority::current(),
                          thread::StackSize(renderThreadStackBytes), "asyncRenderThread");
    if (!_renderThread->start()) {
        // The UI thread's frames go on rendering, with the same callback.
        _stopRenderThread();
    }
}

void LoopHandler::_stopRenderThread() {
    // Raised before the reset, which waits for the thread, and lowered only afterwards; otherwise
    // the loop in run would not end.
    _renderThreadStopping = true;
    _renderThread.reset();
    _renderThreadStopping = false;
    _graphics.takeBackFromRenderThread();
}

void LoopHandler::run() {
    _graphics.enterRenderThread();
    // Tested only between frames, so a render callback that blocks holds up the stop.
    while (!_renderThreadStopping) {
        _renderAndPresent();
    }
    _graphics.leaveRenderThread();
}

void LoopHandler::requestTermination(int reason) {
    int none = 0;
    // Stores the reason only while it is still 0. Requests with 0, 3 and 5 in that order leave 3.
    _terminationReason.compare_exchange_strong(none, reason);
    _terminating = true;
    if (Tizen::App::App* const app = Tizen::App::App::GetInstance()) {
        app->Terminate();
    }
}

void LoopHandler::resetTermination() {
    _terminating = false;
    _terminationReason = 0;
}

} // namespace crt::ext::main::detail
