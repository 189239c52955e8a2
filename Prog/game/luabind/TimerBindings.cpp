/*
 * Gives scripts the clock's readings and its unit conversions under `timer`. Milliseconds are cut
 * to 32 bits on their way out, so they return to 0 after 4294967295, about 49.7 days, while the
 * microsecond and tick functions are bound directly.
 */
#include "lua/bind/Namespace.h"
#include "thread/Clock.h"

using namespace lua::bind;

void registerTimerBindings(lua_State* state) {
    Namespace(state, "timer")
        .function("getMilliseconds", [] { return static_cast<uint32_t>(timer::getMilliseconds()); })
        .function<&timer::getMicroseconds>("getMicroseconds")
        .function<&timer::getTicks>("getTicks")
        .function<&timer::getTicksFrequency>("getTicksFrequency")
        .function("ticksToMilliseconds",
                  [](uint64_t ticks) { return static_cast<uint32_t>(timer::ticksToMilliseconds(ticks)); })
        .function(
            "millisecondsToTicks",
            [](int milliseconds) { return timer::millisecondsToTicks(static_cast<uint32_t>(milliseconds)); })
        .function<&timer::ticksToMicroseconds>("ticksToMicroseconds")
        .function<&timer::microsecondsToTicks>("microsecondsToTicks");
}
