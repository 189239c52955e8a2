/*
 * Finds the pool for an allocator id: unflagged ids go to the default map, flagged ones to this
 * map's own table.
 */
#include "sbf2/ext/SbfAllocatorMapOldStyle.h"

#include "ovs/Log.h"

namespace sbf2::ext {

mem::PoolPtr const& SbfAllocatorMapOldStyle::getPool(uint32_t allocatorId) {
    if ((allocatorId & fileFlag) == 0) {
        return datamng::DefaultAllocatorMap::instance()->getPool(allocatorId);
    }
    if (auto const found = _pools.find(allocatorId); found != _pools.end()) {
        return found->second;
    }
    OVS_LOG_ERROR("SbfAllocatorMapOldStyle")
        << "no memory provider is set for sbf file num: " << (allocatorId & ~fileFlag);
    // A member rather than a temporary, because the caller gets a reference.
    return _noPool;
}

} // namespace sbf2::ext
