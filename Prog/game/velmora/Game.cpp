#include "game/velmora/Game.h"

#include "game/gm/FrameEvents.h"
#include "game/gm/LoadingScreen.h"
#include "game/velmora/Scripts.h"
#include "game/velmora/StartupList.h"
#include "ovs/Log.h"
#include "threadutil/CallbackExecutor.h"

namespace gm {

bool Game::init(char const* commandLine) {
    ovs::Log::setLevel(ovs::MSG_REPORT);
    bool const kernelStarted = Application::init(commandLine);

    addStartupSteps(_steps);
    _hasStartedAllSteps = _steps.init();
    return kernelStarted && _hasStartedAllSteps;
}

void Game::term() {
    if (auto* const executor = threadutil::CallbackExecutor::instance()) {
        executor->close();
    }
    if (auto* const termEvent = vfx::TermEvent::instance()) {
        termEvent->emit(0);
    }
    callScriptShutdown();
    loadingScreenEnd();

    _steps.clear();
    Application::term();
}

} // namespace gm
