#pragma once

#include <cstdint>

// Engine time: monotonic, counted from the runtime's start-up, readable on any thread. A tick is a
// microsecond.
namespace timer {

int64_t getMicroseconds();
uint64_t getMilliseconds();

inline int64_t getTicks() {
    return getMicroseconds();
}

constexpr int64_t getTicksFrequency() {
    return 1'000'000;
}

constexpr uint64_t ticksToMilliseconds(uint64_t ticks) {
    return ticks / 1000;
}

constexpr uint64_t millisecondsToTicks(uint32_t milliseconds) {
    return uint64_t{milliseconds} * 1000;
}

constexpr int64_t ticksToMicroseconds(int64_t ticks) {
    return ticks;
}

constexpr int64_t microsecondsToTicks(int64_t microseconds) {
    return microseconds;
}

} // namespace timer
