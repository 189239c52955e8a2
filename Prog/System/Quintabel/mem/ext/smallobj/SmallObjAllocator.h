#pragma once

#include "mem/ext/smallobj/FixedAllocator.h"

namespace mem::ext::smallobj {

/// One FixedAllocator for each multiple of the alignment, up to a largest size; larger blocks come straight
/// from the pool. Small blocks have no header. Belongs to one thread.
class SmallObjAllocator {
public:
    /// When the pool has no room for the size classes, every block counts as large.
    SmallObjAllocator(PoolPtr const& pool, size_t pageSize, size_t maxObjectSize, size_t alignment);
    SmallObjAllocator(SmallObjAllocator const&) = delete;
    SmallObjAllocator& operator=(SmallObjAllocator const&) = delete;
    ~SmallObjAllocator();

    /// When the pool is exhausted, gives back all spare chunks and tries once more. 0 bytes get the smallest
    /// block.
    void* allocate(size_t size) {
        FixedAllocator* const sizeClass = _classOf(size);
        void* const block = sizeClass ? sizeClass->allocate() : nullptr;
        return block ? block : _allocateSlowly(size);
    }

    /// `size` is that of the request. Ignores null, and a small block that is not of that size.
    void deallocate(void* block, size_t size) {
        if (FixedAllocator* const sizeClass = _classOf(size); sizeClass && block) {
            sizeClass->deallocate(block);
        } else {
            _deallocateLarge(block);
        }
    }

    /// Searches every size class, which is slow.
    void deallocate(void* block);

private:
    /// Null for a large size.
    FixedAllocator* _classOf(size_t size) const {
        return size < _smallSizeLimit ? &_classes[(size - (size > 0)) >> _alignmentLog2] : nullptr;
    }

    void* _allocateSlowly(size_t size);
    void _deallocateLarge(void* block);
    bool _trim();

    PoolPtr const _pool;
    int const _alignmentLog2;
    size_t _classCount = 0;
    FixedAllocator* _classes = nullptr;

    /// The smallest large size.
    size_t _smallSizeLimit = 0;
};

} // namespace mem::ext::smallobj
