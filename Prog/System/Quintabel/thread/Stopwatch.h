#pragma once

#include "thread/Clock.h"

#include <utility>

namespace timer {

/// Measures the time from one frame to the next. It starts when it is made.
class Stopwatch {
public:
    /// The seconds since the start or the previous lap.
    float lap() {
        int64_t const now = getMicroseconds();
        return static_cast<float>(now - std::exchange(_lapStart, now)) * 1e-6f;
    }

    int64_t microsecondsInLap() const { return getMicroseconds() - _lapStart; }

private:
    int64_t _lapStart = getMicroseconds();
};

} // namespace timer
