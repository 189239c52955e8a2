/*
 * Starts the application: chooses a portrait screen 720 wide, copies the command line into a list
 * and runs SorvintaApp through its factory function.
 */
#include "apps/ocarina/SorvintaApp.h"
#include "platform/host/Environment.h"

int OspMain(int argc, char** argv) {
    using namespace ocarina;
    constexpr int layoutWidth = 720;
    platform::environment::usePortraitScreen(layoutWidth);

    ArrayList arguments(10);
    for (int i = 0; i < argc; ++i) {
        arguments.Add(std::make_unique<String>(argv[i]));
    }
    return static_cast<int>(Tizen::App::UiApp::Execute(SorvintaApp::CreateInstance, &arguments));
}
