#pragma once

#include "cstl/Singleton.h"
#include "mem/Pool.h"

namespace datamng {

/// Chooses the pool for a section's data by the allocator id that its file gives.
class IAllocatorMap {
public:
    virtual ~IAllocatorMap() = default;

    virtual mem::PoolPtr const& getPool(uint32_t allocatorId) = 0;
};

class DefaultAllocatorMap final : public IAllocatorMap, public cstl::Singleton<DefaultAllocatorMap> {
public:
    mem::PoolPtr const& getPool(uint32_t) override { return mem::defaultPool(); }
};

} // namespace datamng
