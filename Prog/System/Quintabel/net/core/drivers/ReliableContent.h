#pragma once

#include "net/core/Driver.h"

namespace net::core::drivers {

/// Sends each packet behind its CRC-32 and silently drops those that arrive damaged.
/// `lower` must keep message boundaries. Null without memory or `lower`.
DriverPtr createReliableContent(DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool);

} // namespace net::core::drivers
