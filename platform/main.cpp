#include "platform/app/App.h"
#include "platform/host/Environment.h"
#include "platform/host/Session.h"
#include "platform/media/OpenAlSetup.h"

#include <cstdlib>

/// The launcher: prepares the process and calls the program's entry point.
int main(int argc, char** argv) {
    if (!platform::environment::validate() || !platform::setUpOpenAl()) {
        return EXIT_FAILURE;
    }
    int const status = OspMain(argc, argv);
    // A program may merely log that it could not start, and an exit status has only eight bits.
    constexpr int statusMask = 0xFF;
    bool const hasFailed = status != 0 || platform::Session::instance().hasFailed();
    return hasFailed && (status & statusMask) == 0 ? EXIT_FAILURE : status;
}
