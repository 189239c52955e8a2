/*
 * Puts a small tag in front of each block, so that a later realloc or free finds the pool that
 * served it, and where that pool's own block starts, without a search. Allocation moves on to the
 * next pool when one fails; reallocation and freeing go straight to the tagged one.
 */
#include "mem/pools/MultiPool.h"

#include "mem/Align.h"

#include <algorithm>
#include <bit>

namespace mem::pools {
namespace {

/// Stands right before each block, at the end of a prefix that keeps the block aligned.
struct Tag {
    uint8_t member;
    uint8_t alignmentLog2;

    static Tag& of(void* block) { return static_cast<Tag*>(block)[-1]; }
    size_t alignment() const { return size_t{1} << alignmentLog2; }
    // At alignment 16 the prefix is 16 bytes and the tag fills its bytes 14 and 15; at alignment 1
    // it is 2 bytes, just the tag.
    size_t prefixSize() const { return std::max(alignment(), sizeof(Tag)); }
};

void* handOut(void* memberBlock, Tag tag) {
    void* const block = static_cast<std::byte*>(memberBlock) + tag.prefixSize();
    Tag::of(block) = tag;
    return block;
}

void* memberBlockOf(void* block) {
    return static_cast<std::byte*>(block) - Tag::of(block).prefixSize();
}

} // namespace

void* MultiPool::alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    for (Tag tag{0, static_cast<uint8_t>(std::countr_zero(alignment))}; tag.member < _members.size();
         ++tag.member) {
        PoolPtr const& member = _members[tag.member];
        if (!member) {
            continue;
        }
        if (void* const block =
                member->allocate(addSizes(size, tag.prefixSize()), alignment, codeAddr, type)) {
            return handOut(block, tag);
        }
    }
    return nullptr;
}

void* MultiPool::realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    // Copied out, because the member may move the block and give up the old memory before the tag
    // is written again.
    Tag const tag = Tag::of(block);
    if (alignment > tag.alignment()) {
        return nullptr;
    }
    void* const moved = _members[tag.member]->reallocate(
        memberBlockOf(block), addSizes(size, tag.prefixSize()), tag.alignment(), codeAddr, type);
    return moved ? handOut(moved, tag) : nullptr;
}

void MultiPool::free(void* block, void const* codeAddr, unsigned type) {
    _members[Tag::of(block).member]->deallocate(memberBlockOf(block), codeAddr, type);
}

} // namespace mem::pools
