#pragma once

#include "mem/Align.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>
#endif

/// For the few functions that touch a pool's bookkeeping inside memory that is off limits to everyone else.
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
#define MEM_UNCHECKED [[gnu::no_sanitize("address", "thread"), gnu::noipa]]
#else
#define MEM_UNCHECKED
#endif

// Pools tell AddressSanitizer which of their bytes are handed out. In other builds all this compiles to
// nothing.
namespace mem {

/// Makes any access to the range an error.
inline void poison([[maybe_unused]] void const* start, [[maybe_unused]] size_t size) {
#ifdef __SANITIZE_ADDRESS__
    // The sanitizer tracks groups of 8 bytes. A group shared with a neighbour, which another thread may be
    // handing out just now, stays accessible.
    constexpr size_t groupSize = 8;
    uintptr_t const begin = alignUp(reinterpret_cast<uintptr_t>(start), groupSize);
    uintptr_t const end = alignDown(reinterpret_cast<uintptr_t>(start) + size, groupSize);
    if (begin < end) {
        __asan_poison_memory_region(reinterpret_cast<void*>(begin), end - begin);
    }
#endif
}

inline void unpoison([[maybe_unused]] void const* start, [[maybe_unused]] size_t size) {
#ifdef __SANITIZE_ADDRESS__
    __asan_unpoison_memory_region(start, size);
#endif
}

/// A field of a pool's bookkeeping that may lie in poisoned memory, at any alignment.
template <class T>
class [[gnu::packed, gnu::may_alias]] Unchecked {
public:
    MEM_UNCHECKED operator T() const {
        return _value;
    }
    MEM_UNCHECKED void operator=(T value) {
        _value = value;
    }
    void operator=(Unchecked const& other) {
        *this = T(other);
    }

    static Unchecked& at(void* address) {
        return *static_cast<Unchecked*>(address);
    }

private:
    T _value;
};

} // namespace mem
