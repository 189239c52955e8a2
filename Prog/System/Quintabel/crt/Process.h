#pragma once

#include <atomic>

/// The phases of the process: not started, running, and terminated (after the static destructors).
///
/// The start-up runs at the first allocation or before our first static object, whichever is earlier. That
/// may be inside a shared library's initialiser, so everything on its path is constant-initialised.
namespace crt::detail {

namespace ugly {

/// Set just before `startup` runs.
extern constinit std::atomic<bool> _wasInited;
/// Set once the static objects are gone, just before the default pool is released.
extern constinit std::atomic<bool> _wasTerminated;

/// Reads the command line, calls `programStartupHook` and arranges for `_callAfterStaticsTerm` to run at
/// exit.
void startup();

/// Calls `programTermHook`, lists the components that are still alive and frees the command line.
void _callAfterStaticsTerm();

/// Runs the start-up unless it has begun already. The first call comes before any second thread exists.
inline void ensureStarted() {
    if (!_wasInited.load(std::memory_order_relaxed)) [[unlikely]] {
        _wasInited = true;
        startup();
    }
}

} // namespace ugly

/// Starts the clock and the default pool; the release, in reverse, reports leaks.
void acquireCoreComponents();
void releaseCoreComponents();

/// What the program does first and last. Both are weak symbols that only acquire and release the core
/// components; a program may define its own, which must do that too.
void programStartupHook();
void programTermHook();

/// Prints the configuration, the command line and facts about the host.
void printStartupBanner();

} // namespace crt::detail
