/*
 * Follows each announced block by pool and address, moving its record from the live map to the
 * freed map when it is released and back if it is kept after all.
 */
#include "tests/support/memory/PoolBalance.h"

namespace support {

PoolBalance::PoolBalance(mem::PoolPtr const& onlyPool) : AllocationListener(onlyPool.get()) {
    startListening();
}

PoolBalance::~PoolBalance() {
    stopListening();
}

size_t PoolBalance::liveBlocks() const {
    auto const guard = lock();
    return _live.size();
}

size_t PoolBalance::liveBytes() const {
    auto const guard = lock();
    size_t bytes = 0;
    for (auto const& [key, allocation] : _live) {
        bytes += allocation.size;
    }
    return bytes;
}

std::string PoolBalance::report() const {
    IgnoreAllocations const ignore;
    auto const guard = lock();
    std::string text;
    for (auto const& [key, allocation] : _live) {
        text += allocation.describe();
    }
    return text;
}

void PoolBalance::onAllocated(Allocation const& allocation) {
    _live.insert_or_assign({allocation.pool, allocation.block}, allocation);
}

void PoolBalance::onFreeing(mem::Pool const& pool, void const* block) {
    // Addresses are reused, and an older record under the same key would make the insert below
    // fail.
    _freed.erase({&pool, block});
    // An unknown block extracts an empty node, whose insertion does nothing.
    _freed.insert(_live.extract({&pool, block}));
}

void PoolBalance::onKept(mem::Pool const& pool, void const* block) {
    _live.insert(_freed.extract({&pool, block}));
}

} // namespace support
