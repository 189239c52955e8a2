#pragma once

#include <atomic>
#include <cstddef>

namespace mem {

class Pool;

/// Sees every request made through Pool::allocate, reallocate and deallocate, on the thread that makes it.
/// Allocation counters and leak checks are built on this. An observer must not allocate from a pool.
class AllocationObserver {
public:
    virtual void onAllocated(Pool const& pool, void const* block, size_t size, void const* codeAddr) = 0;

    /// Called before the block goes back. A reallocation shows as a free and an allocation.
    virtual void onFreeing(Pool const& pool, void const* block) = 0;

    /// A reallocation failed, so the block announced by this thread's last onFreeing lives on.
    virtual void onKept(Pool const& pool, void const* block) = 0;

    /// The process's observer, normally none. One that has been set must stay valid until the process ends.
    static inline constinit std::atomic<AllocationObserver*> current{nullptr};

protected:
    ~AllocationObserver() = default;
};

} // namespace mem
