/*
 * Enters the program on Tizen, stores its arguments, runs the game and returns its status. Two
 * hooks hold the core components from before the static objects are built until after they are
 * gone.
 */
#include "crt/Output.h"
#include "crt/Process.h"
#include "game/velmora/GameMain.h"
#include "os/tizen/Tackle.h"
#include "platform/app/App.h"

#include <google/protobuf/stubs/common.h>

#include <clocale>
#include <unistd.h>

namespace gm {
namespace {

/// Runs before the game's static objects are built.
void startupHook() {
    crt::detail::acquireCoreComponents();
}

/// Runs after they are gone.
void staticsTermHook() {
    crt::detail::releaseCoreComponents();
}

} // namespace
} // namespace gm

void crt::detail::programStartupHook() {
    printStartupBanner();
    gm::startupHook();
}

void crt::detail::programTermHook() {
    gm::staticsTermHook();
}

extern "C" int OspMain(int argc, char** argv) {
    // A null locale only asks for the current one and changes nothing.
    crt::detail::output("    initial locale: %s\n", std::setlocale(LC_ALL, nullptr));
    os::tizen::mainArgc = argc;
    os::tizen::mainArgv = argv;
    crt::detail::output("    main thread id: [0x%08x]\n", static_cast<unsigned>(gettid()));
    crt::detail::outputSeparator();

    int const status = gm::gameMain();
    // Protobuf can't be used after this, so it waits until the game has returned.
    google::protobuf::ShutdownProtobufLibrary();
    return status;
}
