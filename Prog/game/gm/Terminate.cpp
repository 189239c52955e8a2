#include "game/gm/Terminate.h"

#include "game/gm/Application.h"
#include "shell/Main.h"

#include <cstdlib>

namespace terminate {

void restartScripts() {
    gm::Application* const app = gm::getApp();
    if (app && !app->isScriptRestartRequested()) {
        app->setScriptRestartRequested(true);
    }
}

void terminate() {
    crt::ext::main::requestTermination(EXIT_SUCCESS);
}

} // namespace terminate
