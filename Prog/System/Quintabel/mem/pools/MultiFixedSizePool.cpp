/*
 * Places several fixed-size pools side by side in one caller-supplied buffer and falls back to the
 * host for everything they cannot serve. Allocation picks a class by size and alignment, whereas
 * release and reallocation find the owner by address, so no block needs a tag. The classes are
 * fixed once the constructor ends.
 */
#include "mem/pools/MultiFixedSizePool.h"

#include "mem/Poison.h"
#include "str/CString.h"

#include <algorithm>
#include <cstring>

namespace mem::pools {
namespace {

// Used both for sizing the buffer and for dividing it, so the two agree on which entries count.
std::span<SizeClassConfig const> usedEntries(std::span<SizeClassConfig const> configs) {
    return configs.first(std::min(configs.size(), MultiFixedSizePool::maxClassCount));
}

} // namespace

size_t MultiFixedSizePool::bufferBytesFor(std::span<Config const> configs) {
    size_t total = 0;
    for (Config const& config : usedEntries(configs)) {
        total = addSizes(total, config.bufferBytes);
    }
    return total;
}

MultiFixedSizePool::MultiFixedSizePool(PoolPtr const& host, char const* name, std::span<Config const> configs,
                                       void* buffers)
    : WrappingPool(host, "mem::pools::MultiFixedSizePool", name) {
    auto* buffer = static_cast<std::byte*>(buffers);
    for (Config const& config : usedEntries(configs)) {
        char className[maxNameLength + 1];
        // A pool named "small" with blocks of 32 and alignment 16 gets the class name
        // "small-32(16)".
        str::snprintf(className, sizeof(className), "%s-%d(%d)", getName(),
                      static_cast<int>(config.blockSize), config.alignment);
        std::optional<FixedSizePool>& sizeClass = _classes[_classCount++];
        if (config.alignment == Config::derivedAlignment) {
            sizeClass.emplace(buffer, config.bufferBytes, config.blockSize, className);
        } else {
            sizeClass.emplace(buffer, config.bufferBytes, config.blockSize, config.alignment, className);
        }
        // Advances by the configured bytes even if the class cannot use them all, matching the sum
        // in bufferBytesFor.
        buffer += config.bufferBytes;
    }
}

void* MultiFixedSizePool::alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    // Classes are tried in configuration order, so ascending block sizes give the tightest fit.
    for (auto& sizeClass : std::span(_classes, _classCount)) {
        if (!sizeClass->fits(size, alignment)) {
            continue;
        }
        if (void* const block = sizeClass->alloc(size, alignment, codeAddr, type)) {
            return block;
        }
        // An exhausted class sends the request to the host; larger classes are not tried.
        break;
    }
    return host()->alloc(size, alignment, codeAddr, type);
}

void* MultiFixedSizePool::realloc(void* block, size_t size, size_t alignment, void const* codeAddr,
                                  unsigned type) {
    FixedSizePool* const owner = _ownerOf(block);
    if (!owner) {
        return host()->realloc(block, size, alignment, codeAddr, type);
    }
    // A block from a class always moves, even if the new size would fit it. The new one may come
    // from a class or the host, and on failure the old block stays valid.
    void* const moved = alloc(size, alignment, codeAddr, type);
    if (moved) {
        // How much of the old block was in use is not known.
        unpoison(block, owner->getBlockSize());
        // Growing from a 32-byte block to 100 bytes copies 32, and shrinking to 8 copies 8.
        std::memcpy(moved, block, std::min(size, owner->getBlockSize()));
        owner->free(block, codeAddr, type);
    }
    return moved;
}

void MultiFixedSizePool::free(void* block, void const* codeAddr, unsigned type) {
    if (FixedSizePool* const owner = _ownerOf(block)) {
        owner->free(block, codeAddr, type);
    } else {
        host()->free(block, codeAddr, type);
    }
}

// The classes occupy separate parts of the buffer, so at most one matches. Null means that the
// block is the host's.
FixedSizePool* MultiFixedSizePool::_ownerOf(void const* block) {
    for (auto& sizeClass : std::span(_classes, _classCount)) {
        if (sizeClass->owns(block)) {
            return &*sizeClass;
        }
    }
    return nullptr;
}

} // namespace mem::pools
