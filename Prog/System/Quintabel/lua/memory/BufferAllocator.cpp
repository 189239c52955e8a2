/*
 * Serves the blocks of a Lua heap from two places chosen by size: up to 1024 bytes from a
 * small-object pool, above that from the buffer itself. Blocks carry no mark of their origin, so
 * `resize` must get the size a block was allocated with, or `_free` hands it to the wrong place.
 * Other changes of size are an allocation, a copy and a free.
 */
#include "lua/memory/BufferAllocator.h"

#include "mem/pools/BufferPool.h"

#include <algorithm>
#include <cstring>

namespace lua::memory {
namespace {

constexpr size_t pageSize = 4096;
constexpr size_t maxSmallObjectSize = 1024;

} // namespace

BufferAllocator::BufferAllocator(size_t size) : Allocator("lua-mem-BufferAllocator", size) {
    if (_pool) {
        _buffer = mem::PoolPtr(&mem::pools::innermost(*_pool));
        _smallObjects.emplace(_buffer, pageSize, maxSmallObjectSize, blockAlignment);
    }
}

void* BufferAllocator::resize(void* block, size_t oldSize, size_t newSize) {
    // The smaller size decides: going from 1024 to 1025 bytes changes pools, so it cannot be a
    // realloc.
    if (std::min(oldSize, newSize) > maxSmallObjectSize) {
        // Stacks and long arrays can often grow where they are.
        return _buffer->realloc(block, newSize, blockAlignment, mem::callSite(), mem::AT_LL_MEMORY);
    }
    void* moved = nullptr;
    if (newSize > 0) {
        moved = _allocate(newSize);
        // After a failed allocation the old block is still whole, as Lua expects.
        if (!moved || !block) {
            return moved;
        }
        std::memcpy(moved, block, std::min(oldSize, newSize));
    }
    if (block) {
        _free(block, oldSize);
    }
    return moved;
}

void* BufferAllocator::_allocate(size_t size) {
    if (size > maxSmallObjectSize) {
        return _buffer->alloc(size, blockAlignment, mem::callSite(), mem::AT_LL_MEMORY);
    }
    return _smallObjects->alloc(size, blockAlignment, nullptr, mem::AT_LL_MEMORY);
}

void BufferAllocator::_free(void* block, size_t size) {
    if (size > maxSmallObjectSize) {
        _buffer->free(block, mem::callSite(), mem::AT_LL_MEMORY);
    } else {
        _smallObjects->freeSized(block, size);
    }
}

} // namespace lua::memory
