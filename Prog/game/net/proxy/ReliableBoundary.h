#pragma once

#include "net/core/Driver.h"

namespace net::proxy {

inline constexpr size_t maxMessageSize = 65535;

/// The framing that the proxy and chat servers speak: each message travels behind its length, two bytes with
/// the high one first. A longer message is logged and not sent. Null without memory or `lower`.
core::DriverPtr createReliableBoundary(core::DriverPtr const& lower, uint32_t linkCount,
                                       mem::PoolPtr const& pool);

/// Whether a message of this size can be sent; logs it if not.
bool fitsInFrame(size_t size);

} // namespace net::proxy
