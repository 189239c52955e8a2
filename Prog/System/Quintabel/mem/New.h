#pragma once

#include "mem/Align.h"
#include "mem/Pool.h"
#include "mem/PoolDeleteScope.h"

#include <new>
#include <type_traits>
#include <utility>

// Objects in pools. Everything here gives null when the pool is exhausted or the handle is empty, and
// whatever is made in a pool goes back to the same pool. "mem/Owned.h" has the owning pointer.
//
//     Voice* voice = mem::create<Voice>(pool, sample, volume);
//     mem::destroy(pool, voice);

/// The pooled forms of `new`. Prefer mem::create; these are for a private constructor or a stricter
/// alignment: `new (std::nothrow, mem::callSite(), pool, alignof(T)) T(...)`.
void* operator new(size_t size, std::nothrow_t const&, void const* codeAddr, mem::PoolPtr const& pool,
                   size_t alignment) noexcept;
void* operator new[](size_t size, std::nothrow_t const&, void const* codeAddr, mem::PoolPtr const& pool,
                     size_t alignment) noexcept;

namespace mem {

namespace detail {

/// Pool::allocate and Pool::deallocate, made safe for code that runs before the runtime's start or after its
/// end.
void* allocateIn(PoolPtr const& pool, size_t size, size_t alignment, void const* codeAddr, unsigned type);
void deallocateIn(PoolPtr const& pool, void const* block, void const* codeAddr, unsigned type);

} // namespace detail

template <class T, class... Args>
[[nodiscard]] T* create(PoolPtr const& pool, Args&&... args) {
    void* const block = detail::allocateIn(pool, sizeof(T), alignof(T), callSite(), AT_SCALAR);
    return block ? ::new (block) T(std::forward<Args>(args)...) : nullptr;
}

/// Ignores null. `object` may point to any base with a virtual destructor, and may itself hold `pool`.
template <class T>
void destroy(PoolPtr const& pool, T* object) {
    if (!object) {
        return;
    }
    if constexpr (std::is_trivially_destructible_v<T>) {
        detail::deallocateIn(pool, object, callSite(), AT_SCALAR);
    } else if constexpr (std::has_virtual_destructor_v<T>) {
        PoolPtr const keptPool = pool;
        ovs::detail::PoolDeleteScope scope;
        delete object;
        scope.finish(callSite(), keptPool);
    } else {
        PoolPtr const keptPool = pool;
        object->~T();
        detail::deallocateIn(keptPool, object, callSite(), AT_SCALAR);
    }
}

/// Room for `count` elements, none of them constructed. Null for a count of 0 or one too large.
template <class T>
[[nodiscard]] T* allocateArray(PoolPtr const& pool, size_t count, size_t alignment = alignof(T)) {
    alignment = alignment < alignof(T) ? alignof(T) : alignment;
    return static_cast<T*>(
        detail::allocateIn(pool, multiplySizes(count, sizeof(T)), alignment, callSite(), AT_ARRAY));
}

/// Frees what allocateArray gave, without running destructors. Ignores null.
template <class T>
void freeArray(PoolPtr const& pool, T* elements) {
    detail::deallocateIn(pool, elements, callSite(), AT_ARRAY);
}

/// `count` value-initialised elements.
template <class T>
[[nodiscard]] T* createArray(PoolPtr const& pool, size_t count, size_t alignment = alignof(T)) {
    T* const elements = allocateArray<T>(pool, count, alignment);
    for (size_t i = 0; elements && i < count; ++i) {
        ::new (static_cast<void*>(elements + i)) T();
    }
    return elements;
}

/// Destroys the first `count` elements, last one first, and frees the array. Ignores null.
template <class T>
void destroyArray(PoolPtr const& pool, T* elements, size_t count) {
    while (elements && count > 0) {
        elements[--count].~T();
    }
    freeArray(pool, elements);
}

} // namespace mem
