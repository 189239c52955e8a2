/*
 * Connects the game to the shell, which then drives it through callbacks for start, display setup,
 * frames and end. The start callback brings the application up, applies the script options and
 * runs the first script. An exit handler catches a process exit that happens while the application
 * is still initialized.
 */
#include "game/velmora/GameMain.h"

#include "crt/CommandLine.h"
#include "game/gm/LoadingScreen.h"
#include "game/gm/LogChannel.h"
#include "game/input/ScreenKeyboard.h"
#include "game/utils/Application.h"
#include "game/velmora/Frame.h"
#include "game/velmora/Game.h"
#include "game/velmora/Scripts.h"
#include "gprj/InitRend.h"
#include "ovs/ext/HandyDebugTracer.h"
#include "shell/Main.h"

#include <cstdlib>

namespace gm {
namespace {

namespace shell = crt::ext::main;

constexpr char const* defaultStartupScript = "startup.lua";

Game App;

bool onAppInit() {
    utils::appInitHook();
    // A failure here is only logged; whether the game can go on is decided by the steps below.
    if (!App.init(crt::getCommandLine())) {
        OVS_LOG_REPORT(logChannel) << "gprj::App->init() failed";
    }
    if (!App.hasStartedAllSteps()) {
        shell::requestTermination(EXIT_FAILURE);
        return false;
    }
    input::createExtScreenKeyboardDevice();
    if (char const* const testMenu = crt::getCommandLineSuffix("-lua.testmenu=")) {
        setTestMenuName(testMenu);
    }
    // Without this option "startup.lua" is run. Both script options must be applied before
    // `runStartupScript`.
    char const* const script = crt::getCommandLineSuffix("-lua.startup=");
    App.setStartupScript(script ? script : defaultStartupScript);
    return runStartupScript();
}

void onAppTerm() {
    App.term();
}

void onDisplaySetup(crt::ext::DisplayDescription* display) {
    gprj::InitRend& renderSettings = *gprj::InitRend::instance();
    char const* const width = crt::getCommandLineValue("-width");
    char const* const height = crt::getCommandLineValue("-height");
    // Both are needed: "-width 800" alone leaves the configured size as it is.
    if (width && height) {
        renderSettings.configuration().width = std::atoi(width);
        renderSettings.configuration().height = std::atoi(height);
    }
    renderSettings.applyTo(*display);
}

void onShutdown(shell::ShutdownReason const&) {
    shell::requestTermination(EXIT_SUCCESS);
}

/// A script's `os.exit` would otherwise destroy the static objects under the running game.
void onProcessExit(int status, void*) {
    // The handler also runs when the program returns normally. An application that isn't
    // initialized is left alone, and the exit takes its usual course.
    if (App.isInitialized()) {
        App.exit(status);
    }
}

int runShell() {
    // Keeps the render settings alive while the shell runs, because `onDisplaySetup` uses their
    // instance without a check.
    crt::ComponentUse<gprj::InitRend> const renderSettings;
    shell::setInitCallback(onAppInit);
    shell::setTermCallback(onAppTerm);
    shell::setUpdateCallback(update);
    shell::setRenderCallback(render);
    shell::setDisplayCallback(onDisplaySetup);
    setLoadingScreenPainter(paintLoadingScreen);

    shell::shutdownEvent.connect(onShutdown);
    int const status = shell::extMain();
    shell::shutdownEvent.disconnect(onShutdown);
    return status;
}

} // namespace

int gameMain() {
    // The kernel sets the log up properly, but what goes wrong before and after it should be seen too.
    crt::ComponentUse<ovs::ext::HandyDebugTracer> const debugOutput;
    ovs::Log::setLevel(ovs::MSG_ERROR);
    OVS_LOG_REPORT(logChannel) << "command line: " << crt::getCommandLine();

    // Unlike `atexit`, this passes the exit status to the handler. Handlers and static destructors
    // run in reverse order of registration, so this one, registered after `App` was built, comes
    // before its destruction.
    on_exit(onProcessExit, nullptr);
    return runShell();
}

} // namespace gm
