/*
 * Routes pooled `new`, the global operators and the helpers of mem::create and mem::destroy into
 * pools at any point of the process's life. Allocations meet in allocateIn, which starts the
 * runtime if need be and turns to the C library once the pools are gone. Global deletes go through
 * PoolDeleteScope first, so that an open scope can hold them back, and end in deallocateIn. After
 * termination nothing is freed any more.
 */
#include "mem/New.h"

#include "crt/Output.h"
#include "crt/Process.h"
#include "mem/DefaultPool.h"

#include <algorithm>
#include <cstdlib>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace mem::detail {
namespace {

bool poolsAreGone() {
    return crt::detail::ugly::_wasTerminated.load(std::memory_order_relaxed);
}

// posix_memalign demands an alignment that is a power of two and a multiple of the pointer size,
// so a request for 1 becomes 8 on a 64-bit system. Size 0 gives null, as Pool::allocate does.
void* allocateAfterTermination(size_t size, size_t alignment) {
    void* block = nullptr;
    return size > 0 && posix_memalign(&block, std::max(alignment, sizeof(void*)), size) == 0 ? block
                                                                                             : nullptr;
}

/// The libraries' static objects may die after the pools. Their blocks are left to the end of the process.
void abandon([[maybe_unused]] void const* block) {
#ifdef __SANITIZE_ADDRESS__
    // Otherwise the leak checker could report a block that is left behind on purpose.
    __lsan_ignore_object(block);
#endif
}

} // namespace

void* allocateIn(PoolPtr const& pool, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    // Tested before ensureStarted, so that a late call neither starts the runtime nor touches the
    // handle.
    if (poolsAreGone()) [[unlikely]] {
        return allocateAfterTermination(size, alignment);
    }
    // Must come before `pool` is read. The parameter is a reference, so a static initialiser may
    // pass the default pool's handle while it is still empty and find it filled after this call.
    crt::detail::ugly::ensureStarted();
    return pool ? pool->allocate(size, alignment, codeAddr, type) : nullptr;
}

void deallocateIn(PoolPtr const& pool, void const* block, void const* codeAddr, unsigned type) {
    if (!block) {
        return;
    }
    // Blocks from allocateAfterTermination end here too; nothing marks them as different from a
    // pool's.
    if (poolsAreGone()) [[unlikely]] {
        abandon(block);
        return;
    }
    // A block that is not null needs a handle that is not empty, since there is no check here as
    // there is in allocateIn.
    pool->deallocate(const_cast<void*>(block), codeAddr, type);
}

} // namespace mem::detail

// Being noexcept matters: the `new` expression then tests the result and skips the constructor on
// null.
void* operator new(size_t size, std::nothrow_t const&, void const* codeAddr, mem::PoolPtr const& pool,
                   size_t alignment) noexcept {
    return mem::detail::allocateIn(pool, size, alignment, codeAddr, mem::AT_SCALAR);
}

void* operator new[](size_t size, std::nothrow_t const&, void const* codeAddr, mem::PoolPtr const& pool,
                     size_t alignment) noexcept {
    return mem::detail::allocateIn(pool, size, alignment, codeAddr, mem::AT_ARRAY);
}

// The global operators. They serve the whole process, shared libraries included, so every form is replaced
// and each keeps the language's promises: a block of its own for 0 bytes, and never null from a throwing
// form.
namespace {

using mem::AT_ARRAY;
using mem::AT_SCALAR;
using std::align_val_t;
using std::nothrow_t;

constexpr align_val_t defaultAlignment{16};

/// Always inlined, so that the return address is that of the operator's caller.
[[gnu::always_inline]] inline void* tryNew(size_t size, align_val_t alignment, unsigned type) {
    // A pool answers 0 bytes with null, which newOrAbort would take for exhaustion, so at least 1
    // byte is requested. The alignment is only ever raised: 8 becomes 16, 64 stays 64. The bare
    // handle will do, because allocateIn starts the runtime.
    return mem::detail::allocateIn(ovs::detail::defaultPool, std::max<size_t>(size, 1),
                                   static_cast<size_t>(std::max(alignment, defaultAlignment)),
                                   __builtin_return_address(0), type);
}

// Inlined like tryNew, or the recorded address would lie in the operator instead of its caller.
// Exhaustion ends the process; std::bad_alloc is not thrown.
[[gnu::always_inline]] inline void* newOrAbort(size_t size, align_val_t alignment, unsigned type) {
    void* const block = tryNew(size, alignment, type);
    if (!block) [[unlikely]] {
        crt::detail::output("Fatal error: out of memory allocating %zu bytes\n", size);
        std::abort();
    }
    return block;
}

[[gnu::always_inline]] inline void deleteBlock(void* block, unsigned type) {
    ovs::detail::PoolDeleteScope::deleteBlock(block, __builtin_return_address(0), type);
}

} // namespace

// clang-format off
void* operator new(size_t size) { return newOrAbort(size, defaultAlignment, AT_SCALAR); }
void* operator new(size_t size, align_val_t alignment) { return newOrAbort(size, alignment, AT_SCALAR); }
void* operator new(size_t size, nothrow_t const&) noexcept { return tryNew(size, defaultAlignment, AT_SCALAR); }
void* operator new(size_t size, align_val_t alignment, nothrow_t const&) noexcept {
    return tryNew(size, alignment, AT_SCALAR);
}

// The array forms differ from the scalar ones only in the type, which `delete[]` passes again.
void* operator new[](size_t size) { return newOrAbort(size, defaultAlignment, AT_ARRAY); }
void* operator new[](size_t size, align_val_t alignment) { return newOrAbort(size, alignment, AT_ARRAY); }
void* operator new[](size_t size, nothrow_t const&) noexcept { return tryNew(size, defaultAlignment, AT_ARRAY); }
void* operator new[](size_t size, align_val_t alignment, nothrow_t const&) noexcept {
    return tryNew(size, alignment, AT_ARRAY);
}

// Size and alignment are dropped in the forms below, as the pool is given just the address and the
// type.
void operator delete(void* block) noexcept { deleteBlock(block, AT_SCALAR); }
void operator delete(void* block, size_t) noexcept { deleteBlock(block, AT_SCALAR); }
void operator delete(void* block, align_val_t) noexcept { deleteBlock(block, AT_SCALAR); }
void operator delete(void* block, size_t, align_val_t) noexcept { deleteBlock(block, AT_SCALAR); }
void operator delete(void* block, nothrow_t const&) noexcept { deleteBlock(block, AT_SCALAR); }
void operator delete(void* block, align_val_t, nothrow_t const&) noexcept { deleteBlock(block, AT_SCALAR); }

void operator delete[](void* block) noexcept { deleteBlock(block, AT_ARRAY); }
void operator delete[](void* block, size_t) noexcept { deleteBlock(block, AT_ARRAY); }
void operator delete[](void* block, align_val_t) noexcept { deleteBlock(block, AT_ARRAY); }
void operator delete[](void* block, size_t, align_val_t) noexcept { deleteBlock(block, AT_ARRAY); }
void operator delete[](void* block, nothrow_t const&) noexcept { deleteBlock(block, AT_ARRAY); }
void operator delete[](void* block, align_val_t, nothrow_t const&) noexcept { deleteBlock(block, AT_ARRAY); }
// clang-format on
