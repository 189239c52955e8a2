/*
 * Offers the shell's public functions as a thin layer over one loop object, which holds the
 * callbacks and the state. extMain builds the platform application around that loop and blocks
 * until it ends. Callbacks are normally set before that call, since start reads the display and
 * init slots as the application initializes.
 */
#include "shell/Main.h"

#include "crt/CommandLine.h"
#include "ovs/Log.h"
#include "platform/host/InputQueue.h"
#include "platform/host/Session.h"
#include "shell/Application.h"
#include "shell/LoopHandler.h"

#include <algorithm>
#include <cstdlib>

namespace crt::ext::main {
namespace {

// Further arguments are dropped for the platform, not for getCommandLineArg.
constexpr unsigned maxPlatformArguments = 16;

// Outlives each Application, which only refers to it, so callbacks set before extMain are still
// there when it runs.
detail::LoopHandler loop;

} // namespace

cstl::Event1<ShutdownReason const&, cstl::PolicyMultithreadCriticalSection> shutdownEvent;
cstl::Event0<cstl::PolicyMultithreadCriticalSection> becomeForegroundEvent;
cstl::Event0<cstl::PolicyMultithreadCriticalSection> becomeBackgroundEvent;
cstl::Event1<bool, cstl::PolicyMultithreadCriticalSection> detail::soundInterruptionEvent;

void setInitCallback(InitCallback callback) {
    loop.callbacks.init = callback;
}

void setTermCallback(TermCallback callback) {
    loop.callbacks.term = callback;
}

void setUpdateCallback(UpdateCallback callback) {
    loop.callbacks.update = callback;
}

void setRenderCallback(RenderCallback callback) {
    // An atomic store: a running render thread picks the new callback up at its next frame, and
    // may still be inside the old one.
    loop.callbacks.render = callback;
}

void setDisplayCallback(DisplayCallback callback) {
    loop.callbacks.display = callback;
}

RenderCallback getRenderCallback() {
    return loop.callbacks.render;
}

int extMain() {
    Tizen::Base::Collection::ArrayList arguments;
    for (unsigned index = 0; index < std::min(getCommandLineArgCount(), maxPlatformArguments); ++index) {
        arguments.Add(std::make_unique<Tizen::Base::String>(getCommandLineArg(index)));
    }
    // Clears what an earlier run left; with the flag still set, no frame would run. A request made
    // before this point is forgotten too.
    loop.resetTermination();
    auto const factory = []() -> Tizen::App::UiApp* { return new detail::Application(loop); };
    result const outcome = Tizen::App::UiApp::Execute(factory, &arguments);
    if (Tizen::IsFailed(outcome)) {
        OVS_LOG_ERROR(detail::logChannel)
            << "Tizen::App::UiApp::Execute failed: " << Tizen::GetErrorMessage(outcome);
        // The platform's failure takes precedence over a reason given to requestTermination.
        return EXIT_FAILURE;
    }
    return loop.terminationReason();
}

void requestTermination(int reason) {
    loop.requestTermination(reason);
}

bool isTerminationRequested() {
    // Asks the platform and not the loop, so an end that didn't come through requestTermination
    // counts as well.
    return platform::Session::instance().isEnding() || platform::InputQueue::instance().isQuitPending();
}

void setMinimumFramePeriod(float seconds) {
    loop.setMinimumFramePeriod(seconds);
}

void restartFrameClock() {
    // Only sets a flag; the clock restarts at the end of the running frame, after its picture.
    loop.restartFrameClock();
}

void setAsyncRendering(bool enabled) {
    loop.setAsyncRendering(enabled);
}

bool isRenderThreadStopping() {
    return loop.isRenderThreadStopping();
}

} // namespace crt::ext::main
