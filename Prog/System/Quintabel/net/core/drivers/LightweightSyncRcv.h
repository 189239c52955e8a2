#pragma once

#include "net/core/Driver.h"

// A link whose packets are queued on whatever thread receives them, and delivered only by
// `link->driver().update()`, or when its last use ends. The layer and its queue share one pool; a packet that
// finds no room in it disconnects the link. The factories give null without memory or `lower`.
namespace net::core::drivers {

/// With a pool of `size` bytes from the default pool.
LinkPtr createLightweightSyncRcv(LinkPtr const& lower, uint32_t size);

/// With a pool inside `memory`, which must outlive the link.
LinkPtr createLightweightSyncRcv(LinkPtr const& lower, void* memory, uint32_t size);

/// With the memory of `host`, which both threads will use.
LinkPtr createLightweightSyncRcv(LinkPtr const& lower, mem::PoolPtr const& host);

} // namespace net::core::drivers
