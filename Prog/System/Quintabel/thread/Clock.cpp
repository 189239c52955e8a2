#include "thread/Clock.h"

#include "crt/Process.h"
#include "thread/ClockSentinel.h"

#include <chrono>

namespace timer {
namespace {

/// Written once, during start-up, before there is a second thread.
constinit int64_t startTime = 0;

int64_t now() {
    using namespace std::chrono;
    return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

} // namespace

Sentinel::Sentinel() {
    startTime = now();
}

int64_t getMicroseconds() {
    crt::detail::ugly::ensureStarted();
    return now() - startTime;
}

uint64_t getMilliseconds() {
    return ticksToMilliseconds(static_cast<uint64_t>(getMicroseconds()));
}

} // namespace timer
