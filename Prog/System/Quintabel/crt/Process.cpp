/*
 * Takes the process from start-up to its end. The first call of `ensureStarted` leads to
 * `startup`, which reads the command line, runs the start-up hook and registers the exit handler;
 * that handler runs the closing hook, reports what is still in use and frees the line.
 */
#include "crt/Process.h"

#include "crt/CommandLine.h"
#include "crt/ComponentHolder.h"
#include "crt/Output.h"
#include "mem/DefaultPool.h"
#include "trace/PlatformInfo.h"
#include "trace/Sentinels.h"

#include <cstdlib>
#include <unistd.h>

namespace crt::detail {
namespace {

/// Runs before every static object of ours, so the at-exit call comes after all their destructors.
[[gnu::constructor(101)]] void startBeforeStatics() {
    ugly::ensureStarted();
}

} // namespace

namespace ugly {

// Being set before `startup` works, it keeps calls of `ensureStarted` made during the start-up
// from starting it again.
constinit std::atomic<bool> _wasInited = false;
constinit std::atomic<bool> _wasTerminated = false;

void startup() {
    readCommandLine();
    programStartupHook();
    std::atexit(_callAfterStaticsTerm);
}

void _callAfterStaticsTerm() {
    _wasTerminated = true;
    programTermHook();
    // Follows the hook, so core components released there aren't listed as left over.
    ComponentHolderBase::reportLiveComponents();
    freeCommandLine();
}

} // namespace ugly

void acquireCoreComponents() {
    tq::transport::Sentinel::componentInit();
    timer::Sentinel::componentInit();
    ovs::detail::initDefaultPool();
    tq::profile::Sentinel::componentInit();
}

void releaseCoreComponents() {
    tq::profile::Sentinel::componentTerm();
    ovs::detail::termDefaultPool();
    timer::Sentinel::componentTerm();
    tq::transport::Sentinel::componentTerm();
}

[[gnu::weak]] void programStartupHook() {
    acquireCoreComponents();
}

[[gnu::weak]] void programTermHook() {
    releaseCoreComponents();
}

void printStartupBanner() {
    outputSeparator();
    outputString(">>> ovs application startup:\n");
    outputString("    configuration: master\n");
    output("    command line: %s\n", getCommandLine());
    output("    module name: %s\n", tq::transport::getModuleName());
    output("    module uid: %s\n", tq::transport::getModuleUid());
    output("    cpu count: %u\n", tq::transport::getCpuCount());
    // This is the kernel's thread id, not the pthread handle that the component locks store.
    output("    startup thread id: [0x%08x]\n", static_cast<unsigned>(gettid()));
}

} // namespace crt::detail
