#pragma once

#include "net/core/Driver.h"

// Layers that send each packet behind a 4-byte tag of the protocol, and silently drop what arrives without
// it. The tag of a name is its CRC-32. What lies below must keep message boundaries. Null without memory or
// `lower`.
namespace net::core::drivers {

DriverPtr createSignature(DriverPtr const& lower, uint32_t linkCount, char const* tagName,
                          mem::PoolPtr const& pool);

/// The same for a single link.
LinkPtr createLightweightSignature(LinkPtr const& lower, char const* tagName, mem::PoolPtr const& pool);
LinkPtr createLightweightSignature(LinkPtr const& lower, uint32_t tag, mem::PoolPtr const& pool);

} // namespace net::core::drivers
