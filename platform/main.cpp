#include "platform/app/App.h"
#include "platform/base/Log.h"
#include "platform/host/Environment.h"
#include "platform/host/InputQueue.h"
#include "platform/host/Session.h"
#include "platform/media/OpenAlSetup.h"

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <unistd.h>

namespace {

/// Whoever starts us with a standard stream closed would have the next file or connection take its number,
/// and our log written into that.
void openStandardStreams() {
    int stream = 0;
    while (stream >= 0 && stream <= STDERR_FILENO) {
        stream = open("/dev/null", O_RDWR);
    }
    close(stream);
}

/// Ctrl-C, a request to end and the end of the terminal, unless our parent has us ignore them.
sigset_t quitSignals() {
    sigset_t signals;
    sigemptyset(&signals);
    for (int const signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction action = {};
        sigaction(signal, nullptr, &action);
        if (action.sa_handler != SIG_IGN) {
            sigaddset(&signals, signal);
        }
    }
    return signals;
}

/// From now on the next of these signals ends the process at once. Those that have come already don't count.
void letSignalsKill(sigset_t const& signals) {
    timespec const noTime{};
    while (sigtimedwait(&signals, nullptr, &noTime) > 0) {
    }
    pthread_sigmask(SIG_UNBLOCK, &signals, nullptr);
}

/// Has the first signal quit the program as its window's close button does. One that comes more than a second
/// later ends it at once, in case it doesn't respond.
void* serveQuitSignals(void* quitSignals) {
    sigset_t const signals = *static_cast<sigset_t*>(quitSignals);
    int received = 0;
    sigwait(&signals, &received);
    platform::InputQueue::instance().push(platform::event::Quit{});
    // A closed terminal and a logout send several together, and we are still saving.
    sleep(1);
    letSignalsKill(signals);
    pause();
    return nullptr;
}

} // namespace

/// The launcher: prepares the process and calls the program's entry point.
int main(int argc, char** argv) {
    openStandardStreams();
    // Ctrl-C also ends the program that reads our log, and we still have to save.
    std::signal(SIGPIPE, SIG_IGN);
    // Before there is any other thread, so that all of them leave these signals to the one that serves them,
    // which reads them here.
    static sigset_t signals = quitSignals();
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    // It never ends, and a std::thread would show up as a leak.
    pthread_t server;
    pthread_create(&server, nullptr, serveQuitSignals, &signals);

    if (!platform::environment::validate() || !platform::setUpOpenAl()) {
        return EXIT_FAILURE;
    }
    platform::log(platform::logTag, "the root folder is %s", platform::environment::appRoot().c_str());
    int const status = OspMain(argc, argv);
    // There is nothing left to save.
    letSignalsKill(signals);

    // A program may merely log that it could not start, and an exit status has only eight bits.
    constexpr int statusMask = 0xFF;
    bool const hasFailed = status != 0 || platform::Session::instance().hasFailed();
    return hasFailed && (status & statusMask) == 0 ? EXIT_FAILURE : status;
}
