/*
 * Passes each request to the host with alreadyReportedMark set in the type, which keeps further
 * monitors down the chain silent. It reports to the profiler only when the mark was absent on
 * arrival.
 */
#include "mem/pools/MonitorPool.h"

#include "trace/Profile.h"

namespace mem::pools {

void* MonitorPool::alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    void* const block = host()->alloc(size, alignment, codeAddr, type | alreadyReportedMark);
    // A failed request leaves no record.
    if (block && !(type & alreadyReportedMark)) {
        tq::profile::onAlloc(codeAddr, getId(), block, size);
    }
    return block;
}

void* MonitorPool::realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    void* const moved = host()->realloc(block, size, alignment, codeAddr, type | alreadyReportedMark);
    // After a failure the old block is still live, so its record must stand.
    if (moved && !(type & alreadyReportedMark)) {
        tq::profile::onRealloc(codeAddr, getId(), moved, size, block);
    }
    return moved;
}

void MonitorPool::free(void* block, void const* codeAddr, unsigned type) {
    // Reported first: once freed, the address may turn up in another thread's record.
    if (!(type & alreadyReportedMark)) {
        tq::profile::onFree(codeAddr, getId(), block);
    }
    host()->free(block, codeAddr, type | alreadyReportedMark);
}

} // namespace mem::pools
