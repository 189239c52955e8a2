/*
 * Manages an address range through a separate table of descriptors, so the range itself is never
 * touched. Blocks lie end to end in address order, and each ends where the next begins. Free
 * blocks also form a free list, busy ones are found by a hash of their address, and unused
 * descriptors wait in a spare chain. Allocation cuts a free block into up to three parts, and
 * release merges it with its free neighbours. All the links are table indexes, which the optional
 * lock protects together.
 */
#include "mem/pools/ExternalBufferPool.h"

#include "mem/New.h"
#include "ovs/Log.h"
#include "thread/CriticalSection.h"
#include "trace/Profile.h"

#include <algorithm>

namespace mem::pools {

struct ExternalBufferPool::Descriptor {
    uintptr_t start = 0;
    Index previous = none; ///< in address order
    Index next = none;
    Index previousFree = none;
    Index nextFree = none;
    // One field serves both chains, since a busy descriptor is never spare.
    Index nextInChain = none; ///< a busy block's hash chain, or the chain of spare descriptors
    bool isFree = false;
};

namespace {

/// FNV-1 over the significant bytes, lowest first.
uint32_t hashAddress(uintptr_t address) {
    constexpr uint32_t offsetBasis = 0x811C9DC5;
    constexpr uint32_t prime = 16777619;
    uint32_t hash = offsetBasis;
    for (; address != 0; address >>= 8) {
        // Unsigned arithmetic wraps at 32 bits. The loop stops once only zero bytes remain, so
        // address 0 hashes to the offset basis.
        hash = (hash * prime) ^ static_cast<uint8_t>(address);
    }
    return hash;
}

} // namespace

ExternalBufferPool::ExternalBufferPool(void* base, size_t size, size_t descriptorCount,
                                       thread::CriticalSection* lock, char const* name)
    : Pool(name),
      _lock(lock),
      _end(reinterpret_cast<uintptr_t>(base) + size),
      _descriptorCount(std::min<size_t>(descriptorCount, none)),
      _descriptors(createArray<Descriptor>(defaultPool(), _descriptorCount)) {
    tq::profile::onPoolCreated(getId(), 0, base, size, className(), getName());
    _buckets.fill(none);
    // Without a table the free list stays empty, and every allocation returns null.
    if (!_descriptors) {
        return;
    }
    // Runs downwards so that the spare chain starts at 1 and ascends. Descriptor 0 is left out, as
    // it becomes the free block that spans the whole range.
    for (auto index = static_cast<Index>(_descriptorCount - 1); index > 0; --index) {
        _descriptors[index].nextInChain = std::exchange(_firstSpare, index);
    }
    _descriptors[0].start = reinterpret_cast<uintptr_t>(base);
    _listAfter(none, 0);
}

ExternalBufferPool::~ExternalBufferPool() {
    destroyArray(defaultPool(), _descriptors, _descriptorCount);
    tq::profile::onPoolDestroyed(getId());
}

void* ExternalBufferPool::alloc(size_t size, size_t alignment, void const*, unsigned) {
    thread::ScopedLock const lock(_lock);
    // The free list is not sorted by address: a released block goes to its front, so recently
    // freed space is tried early.
    for (Index block = _firstFree; block != none; block = _descriptors[block].nextFree) {
        uintptr_t const start = paddedSize(_descriptors[block].start, alignment);
        uintptr_t const end = _endOf(block);
        // Alignment can push the start past the end of the block, and then `end - start` would
        // wrap to a huge size.
        if (start <= end && size <= end - start) {
            return _take(block, start, size);
        }
    }
    return nullptr;
}

void ExternalBufferPool::free(void* address, void const*, unsigned) {
    thread::ScopedLock const lock(_lock);
    auto const start = reinterpret_cast<uintptr_t>(address);
    // Points at the index that leads to the block, so that unlinking works alike for the head of a
    // bucket and for a later entry.
    Index* link = &_bucketOf(start);
    while (*link != none && _descriptors[*link].start != start) {
        link = &_descriptors[*link].nextInChain;
    }
    Index const block = *link;
    if (block == none) {
        return;
    }
    *link = _descriptors[block].nextInChain;
    // Must precede the merges, as _absorb expects both blocks in the free list. With 0-100 and
    // 150-200 free, releasing 100-150 first takes over 0-100, then the last block takes over the
    // result, leaving one block 0-200 and two spare descriptors.
    _listAfter(none, block);

    if (Index const previous = _descriptors[block].previous;
        previous != none && _descriptors[previous].isFree) {
        _absorb(block, previous);
    }
    if (Index const next = _descriptors[block].next; next != none && _descriptors[next].isFree) {
        _absorb(next, block);
    }
}

// No size is stored, so changing a neighbour's start or inserting a block also changes where this
// one ends.
uintptr_t ExternalBufferPool::_endOf(Index block) const {
    Index const next = _descriptors[block].next;
    return next == none ? _end : _descriptors[next].start;
}

ExternalBufferPool::Index& ExternalBufferPool::_bucketOf(uintptr_t address) {
    return _buckets[hashAddress(address) % bucketCount];
}

// Cuts off the alignment gap in front and the remainder behind, each of which needs a spare
// descriptor. Taking 100 bytes at alignment 64 from a free block 100-400 leaves 100-128 free,
// makes 128-228 busy and leaves 228-400 free.
void* ExternalBufferPool::_take(Index block, uintptr_t start, size_t size) {
    Index const taken = start > _descriptors[block].start ? _split(block, start) : block;
    if (taken == none || (start + size < _endOf(taken) && _split(taken, start + size) == none)) {
        OVS_LOG_ERROR("ExternalBufferPool")
            << "There is a free memory chunk of requested size " << size
            << ", but there are no blocks to satisfy the request; increase blockCount";
        return nullptr;
    }
    _unlist(taken);
    // Hashed by the address handed out, which is the one that free() looks up.
    _descriptors[taken].nextInChain = std::exchange(_bucketOf(start), taken);
    return reinterpret_cast<void*>(start);
}

ExternalBufferPool::Index ExternalBufferPool::_split(Index block, uintptr_t address) {
    Index const rest = _firstSpare;
    if (rest == none) {
        return none;
    }
    // Read before the descriptor is reset below, which clears its chain link.
    _firstSpare = _descriptors[rest].nextInChain;

    // Linking `rest` in behind `block` is also what shortens `block`, whose end is the start of
    // its successor.
    Index const next = std::exchange(_descriptors[block].next, rest);
    _descriptors[rest] = {.start = address, .previous = block, .next = next};
    if (next != none) {
        _descriptors[next].previous = rest;
    }
    _listAfter(block, rest);
    return rest;
}

void ExternalBufferPool::_listAfter(Index listed, Index block) {
    // `none` as `listed` means the front of the free list.
    Index const following = std::exchange(listed == none ? _firstFree : _descriptors[listed].nextFree, block);
    _descriptors[block].previousFree = listed;
    _descriptors[block].nextFree = following;
    _descriptors[block].isFree = true;
    if (following != none) {
        _descriptors[following].previousFree = block;
    }
}

void ExternalBufferPool::_unlist(Index block) {
    Descriptor& descriptor = _descriptors[block];
    Index const before = descriptor.previousFree;
    (before == none ? _firstFree : _descriptors[before].nextFree) = descriptor.nextFree;
    if (descriptor.nextFree != none) {
        _descriptors[descriptor.nextFree].previousFree = before;
    }
    descriptor.isFree = false;
}

void ExternalBufferPool::_absorb(Index survivor, Index predecessor) {
    _unlist(predecessor);
    Index const before = _descriptors[predecessor].previous;
    // The survivor keeps its descriptor and its place in the free list. Changing its start is
    // possible only because free blocks are not in the hash chains.
    _descriptors[survivor].start = _descriptors[predecessor].start;
    _descriptors[survivor].previous = before;
    if (before != none) {
        _descriptors[before].next = survivor;
    }
    _descriptors[predecessor].nextInChain = std::exchange(_firstSpare, predecessor);
}

} // namespace mem::pools
