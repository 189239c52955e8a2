#pragma once

#include "mem/pools/WrappingPool.h"

namespace mem::pools {

/// Reports each request to the profiler's memory monitor. In a chain, only the outermost monitor does.
/// As thread-safe as its host.
class MonitorPool final : public WrappingPool {
public:
    MonitorPool(PoolPtr const& host, char const* name)
        : WrappingPool(host, "mem::pools::MonitorPool", name) {}

    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;
};

} // namespace mem::pools
