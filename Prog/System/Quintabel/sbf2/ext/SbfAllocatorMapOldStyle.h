#pragma once

#include "datamng/AllocatorMap.h"

#include <map>

namespace sbf2::ext {

/// Lets each file of a bundle have a pool of its own. A section asks for that with an allocator id made of
/// `fileFlag` and the file's number; any other id gets what the default map gives.
class SbfAllocatorMapOldStyle final : public datamng::IAllocatorMap {
public:
    static constexpr uint32_t fileFlag = 1 << 28;

    void setPool(uint8_t fileNumber, mem::PoolPtr pool) { _pools[fileFlag | fileNumber] = std::move(pool); }

    /// Empty, with an error logged, for a file without a pool.
    mem::PoolPtr const& getPool(uint32_t allocatorId) override;

private:
    std::map<uint32_t, mem::PoolPtr> _pools;
    mem::PoolPtr const _noPool;
};

} // namespace sbf2::ext
