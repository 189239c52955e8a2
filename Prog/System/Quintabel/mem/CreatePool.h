#pragma once

#include "mem/Pool.h"
#include "mem/SizeClassConfig.h"

// How modules make their pools. Each function takes a single block from the host for the pool and all its
// memory, and gives it back when the last handle goes. It adds a DebugPool or a MonitorPool when the command
// line asks for one (see "mem/PoolOptions.h"). `out` receives the outermost pool, or the empty handle on
// failure.
namespace mem {

/// A general-purpose pool of `size` bytes.
void createBufferPool(PoolPtr& out, char const* name, size_t size, PoolPtr const& host, bool threadSafe);

/// A general-purpose pool that lies entirely inside `buffer`, which must outlive it.
void createBufferPool(PoolPtr& out, char const* name, void* buffer, size_t size, bool threadSafe);

/// A lock-free pool of equal blocks, aligned to the largest power of two that divides their size.
void createFixedSizePool(PoolPtr& out, char const* name, size_t blockCount, size_t blockSize,
                         PoolPtr const& host);

/// Up to 16 fixed-size pools behind one handle. What none of them can serve goes to `host`.
void createMultiFixedSizePool(PoolPtr& out, char const* name, PoolPtr const& host,
                              SizeClassConfig const* configs, size_t count);

/// A TrackingPool over `host` for at most `capacity` live blocks. The command line has no say in this one.
void createTrackingPool(PoolPtr& out, char const* name, size_t capacity, PoolPtr const& host);

/// Gives a module's use of `host` a name that the command line can refer to. Unless it does, `out` is `host`.
void privatizePool(PoolPtr& out, char const* name, PoolPtr const& host);

} // namespace mem
