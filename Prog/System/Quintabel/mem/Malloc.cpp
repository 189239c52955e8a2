/*
 * Gives C-style callers blocks from the default pool, each tagged with the caller's address and an
 * allocation type. Requests pass through allocate and deallocate, which keep blocks of 0 bytes out
 * of the pool, except that ovsRealloc asks the pool directly. The type given on freeing is the one
 * used on allocation, so each family has its own freeing function.
 */
#include "mem/Malloc.h"

#include "mem/New.h"
#include "ovs/Log.h"

#include <cstring>

namespace {

constexpr size_t mallocAlignment = 16;

// Only the address matters. The pool does not know this block, so each path that takes a block
// back must compare against it first.
alignas(mallocAlignment) std::byte sharedEmptyBlock;

void logFailure(char const* function, size_t size) {
    OVS_LOG_ERROR(ovs::coreLogChannel) << function << "(): failed on size " << size;
}

void* allocate(char const* function, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    if (size == 0) {
        return &sharedEmptyBlock;
    }
    void* const block = mem::detail::allocateIn(mem::defaultPool(), size, alignment, codeAddr, type);
    if (!block) {
        logFailure(function, size);
    }
    return block;
}

void deallocate(void* block, void const* codeAddr, unsigned type) {
    if (block != &sharedEmptyBlock) {
        mem::detail::deallocateIn(mem::defaultPool(), block, codeAddr, type);
    }
}

char* duplicate(char const* function, char const* text, void const* codeAddr, unsigned type) {
    size_t const size = std::strlen(text) + 1;
    // The terminator makes the size at least 1, so even "" gets a real block. ovsStrdupNew relies
    // on that: `delete[]` does not recognise the shared empty block.
    void* const copy = mem::detail::allocateIn(mem::defaultPool(), size, 1, codeAddr, type);
    if (!copy) {
        OVS_LOG_ERROR(ovs::coreLogChannel) << function << "(): failed with " << text;
        return nullptr;
    }
    return static_cast<char*>(std::memcpy(copy, text, size));
}

} // namespace

void* ovsMalloc(size_t size, void const* codeAddr) {
    return allocate("ovsMalloc", size, mallocAlignment, codeAddr, mem::AT_MALLOC);
}

void* ovsCalloc(size_t count, size_t size, void const* codeAddr) {
    // A plain product could wrap: with a 32-bit size_t, 65536 * 65537 would come out as 65536.
    size_t const total = mem::multiplySizes(count, size);
    void* const block = allocate("ovsCalloc", total, mallocAlignment, codeAddr, mem::AT_MALLOC);
    return block ? std::memset(block, 0, total) : nullptr;
}

void* ovsRealloc(void* block, size_t size, void const* codeAddr) {
    if (size == 0) {
        ovsFree(block, codeAddr);
        return nullptr;
    }
    // It holds no bytes to carry over, so a fresh allocation does the same job.
    if (block == &sharedEmptyBlock) {
        block = nullptr;
    }
    mem::PoolPtr const& pool = mem::defaultPool();
    void* const result =
        pool ? pool->reallocate(block, size, mallocAlignment, codeAddr, mem::AT_MALLOC) : nullptr;
    if (!result) {
        logFailure("ovsRealloc", size);
    }
    return result;
}

void ovsFree(void* block, void const* codeAddr) {
    deallocate(block, codeAddr, mem::AT_MALLOC);
}

void* ovsMallocAlign(size_t alignment, size_t size, void const* codeAddr) {
    return allocate("ovsMallocAlign", size, alignment, codeAddr, mem::AT_MALLOC_ALIGN);
}

void ovsFreeAlign(void* block, void const* codeAddr) {
    deallocate(block, codeAddr, mem::AT_MALLOC_ALIGN);
}

char* ovsStrdup(char const* text, void const* codeAddr) {
    return duplicate("ovsStrdup", text, codeAddr, mem::AT_MALLOC);
}

char* ovsStrdupNew(char const* text) {
    // AT_ARRAY is what the global `delete[]` passes when it frees the copy.
    return duplicate("ovsStrdupNew", text, __builtin_return_address(0), mem::AT_ARRAY);
}
