#pragma once

#include "net/core/Driver.h"

namespace net::core::drivers {

/// Restores message boundaries on a byte stream: each message travels behind its length, a varint.
/// A link whose peer announces more than `pool` can hold is disconnected. Null without memory or `lower`.
DriverPtr createReliableBoundary(DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool);

} // namespace net::core::drivers
