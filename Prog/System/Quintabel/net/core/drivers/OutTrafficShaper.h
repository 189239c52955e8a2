#pragma once

#include "net/core/Clock.h"
#include "net/core/Driver.h"

namespace net::core::drivers {

/// Shares `bytesPerSecond` equally among the open links. After a send a link rests for as long as that
/// message takes at its share, and what it is offered meanwhile is dropped silently. Null without memory or
/// `lower`.
DriverPtr createOutTrafficShaper(DriverPtr const& lower, uint32_t linkCount, uint32_t bytesPerSecond,
                                 mem::PoolPtr const& pool, Clock clock = engineClock);

} // namespace net::core::drivers
