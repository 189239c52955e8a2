/*
 * Starts the compass application on a portrait screen 480 wide, hands it the command line as a
 * list of strings and waits until it finishes.
 */
#include "apps/compass/VESK.h"
#include "platform/host/Environment.h"

int OspMain(int argc, char** argv) {
    using namespace compass;
    constexpr int layoutWidth = 480;
    platform::environment::usePortraitScreen(layoutWidth);

    AppLog("Application started.");
    ArrayList arguments(10);
    for (int i = 0; i < argc; ++i) {
        arguments.Add(std::make_unique<String>(argv[i]));
    }
    result const outcome = UiApp::Execute(VESK::CreateInstance, &arguments);
    if (IsFailed(outcome)) {
        AppLogException("Application execution failed-[%s].", Tizen::GetErrorMessage(outcome));
    }
    AppLog("Application finished.");
    // Just the low 16 bits of the outcome become the exit code.
    return static_cast<int>(outcome & 0xFFFF);
}
