/*
 * Passes each request to the C heap, enlarged to fit a header and any alignment. The header
 * records where the heap allocation starts, which `realloc` and `free` need because the block
 * itself lies further in.
 */
#include "mem/pools/CrtPool.h"

#include "mem/Poison.h"
#include "trace/Profile.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace mem::pools {
namespace {

/// Stands right before each block.
struct Header {
    Unchecked<std::byte*> raw;
    Unchecked<size_t> size;
};

constexpr size_t largestRequest = PTRDIFF_MAX;

Header& headerOf(void* block) {
    return static_cast<Header*>(block)[-1];
}

/// The farthest that a block can lie from the start of its heap allocation.
size_t largestOffset(size_t alignment) {
    return sizeof(Header) + alignment - 1;
}

// With a 16-byte header and alignment 64, a raw address of 0x1010 gives a block at 0x1040 and its
// header at 0x1030.
std::byte* blockIn(std::byte* raw, size_t alignment) {
    return alignUp(raw + sizeof(Header), alignment);
}

void* handOut(std::byte* raw, size_t rawSize, std::byte* block, size_t size) {
    headerOf(block).raw = raw;
    headerOf(block).size = size;
    // Covers the header, the alignment gap and the tail, then only the requested bytes are opened
    // again.
    poison(raw, paddedSize(rawSize, sizeof(uint64_t)));
    unpoison(block, size);
    return block;
}

} // namespace

CrtPool::CrtPool(char const* name) : Pool(name) {
    tq::profile::onUnboundedPoolCreated(getId(), 0, nullptr, tq::profile::unboundedSize, className(),
                                        getName());
}

CrtPool::~CrtPool() {
    tq::profile::onPoolDestroyed(getId());
}

void* CrtPool::alloc(size_t size, size_t alignment, void const*, unsigned) {
    size_t const rawSize = addSizes(size, largestOffset(alignment));
    auto* const raw = static_cast<std::byte*>(rawSize <= largestRequest ? std::malloc(rawSize) : nullptr);
    return raw ? handOut(raw, rawSize, blockIn(raw, alignment), size) : nullptr;
}

void* CrtPool::realloc(void* block, size_t size, size_t alignment, void const*, unsigned) {
    // Everything needed from the header is read now, since the old allocation may be gone after
    // `std::realloc`.
    std::byte* const oldRaw = headerOf(block).raw;
    size_t const keptBytes = std::min<size_t>(headerOf(block).size, size);
    auto const oldOffset = static_cast<size_t>(static_cast<std::byte*>(block) - oldRaw);

    // The heap moves the data at its old offset, which a stricter alignment may have made the larger one.
    size_t const rawSize = addSizes(size, std::max(oldOffset, largestOffset(alignment)));
    auto* const raw =
        static_cast<std::byte*>(rawSize <= largestRequest ? std::realloc(oldRaw, rawSize) : nullptr);
    // When the heap refuses, the old block is still valid.
    if (!raw) {
        return nullptr;
    }
    std::byte* const moved = blockIn(raw, alignment);
    // The new raw address may call for another offset. The move must come before `handOut`, whose
    // header can land on the old data: going from offset 48 to 64, a 16-byte header fills exactly
    // 48 to 63. Both ranges may overlap, hence `memmove`.
    if (moved != raw + oldOffset) {
        std::memmove(moved, raw + oldOffset, keptBytes);
    }
    return handOut(raw, rawSize, moved, size);
}

void CrtPool::free(void* block, void const*, unsigned) {
    std::free(headerOf(block).raw);
}

} // namespace mem::pools
