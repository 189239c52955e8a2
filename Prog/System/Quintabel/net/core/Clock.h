#pragma once

#include "thread/Clock.h"

namespace net::core {

/// Where a layer reads the time, in microseconds: the engine's clock, or one that a test turns by hand.
using Clock = int64_t (*)();

inline constexpr Clock engineClock = &timer::getMicroseconds;

} // namespace net::core
