/*
 * A restart first drains the HTTP queue and then leaves a flag on the application object; ending
 * goes to the shell.
 */
#include "game/gm/Terminate.h"

#include "game/gm/Application.h"
#include "game/net/http/AsyncSendQueue.h"
#include "shell/Main.h"

#include <cstdlib>

namespace terminate {

void restartScripts() {
    gm::Application* const app = gm::getApp();
    // While a restart is pending, another request returns without waiting again.
    if (!app || app->isScriptRestartRequested()) {
        return;
    }
    if (auto* const queue = net::http::AsyncSendQueue::instance()) {
        queue->setHurried(true);
        queue->waitAll();
        queue->setHurried(false);
    }
    app->setScriptRestartRequested(true);
}

void terminate() {
    crt::ext::main::requestTermination(EXIT_SUCCESS);
}

} // namespace terminate
