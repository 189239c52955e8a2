/*
 * Routes each request by size, either to the allocator of its size class or to the pool itself.
 * Small blocks carry no mark of their class, so a free without a size has to ask the classes one
 * by one.
 */
#include "mem/ext/smallobj/SmallObjAllocator.h"

#include "mem/New.h"

#include <span>

namespace mem::ext::smallobj {

SmallObjAllocator::SmallObjAllocator(PoolPtr const& pool, size_t pageSize, size_t maxObjectSize,
                                     size_t alignment)
    : _pool(pool), _alignmentLog2(std::countr_zero(alignment)) {
    // A largest size of 20 with alignment 8 gives 3 classes, of 8, 16 and 24 bytes. Requests of 17
    // to 20 bytes use the last, while 21 already counts as large.
    size_t const classCount = paddedSize(maxObjectSize, alignment) / alignment;
    _classes = createArray<FixedAllocator>(_pool, classCount);
    if (!_classes) {
        return;
    }
    _classCount = classCount;
    _smallSizeLimit = maxObjectSize + 1;
    for (size_t index = 0; index < _classCount; ++index) {
        _classes[index].initialize((index + 1) * alignment, pageSize, _pool, alignment);
    }
}

SmallObjAllocator::~SmallObjAllocator() {
    destroyArray(_pool, _classes, _classCount);
}

void SmallObjAllocator::deallocate(void* block) {
    if (!block) {
        return;
    }
    for (FixedAllocator& sizeClass : std::span(_classes, _classCount)) {
        if (sizeClass.deallocate(block)) {
            return;
        }
    }
    _deallocateLarge(block);
}

void* SmallObjAllocator::_allocateSlowly(size_t size) {
    if (FixedAllocator* const sizeClass = _classOf(size)) {
        return _trim() ? sizeClass->allocate() : nullptr;
    }
    return allocateArray<std::byte>(_pool, size, size_t{1} << _alignmentLog2);
}

void SmallObjAllocator::_deallocateLarge(void* block) {
    freeArray(_pool, block);
}

bool SmallObjAllocator::_trim() {
    bool trimmed = false;
    for (FixedAllocator& sizeClass : std::span(_classes, _classCount)) {
        trimmed |= sizeClass.trimEmptyChunk();
    }
    // Comes second because giving back a chunk leaves a spare entry in its list.
    for (FixedAllocator& sizeClass : std::span(_classes, _classCount)) {
        trimmed |= sizeClass.trimChunkList();
    }
    return trimmed;
}

} // namespace mem::ext::smallobj
