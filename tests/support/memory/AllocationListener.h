#pragma once

#include "mem/Pool.h"

#include <cstdlib>
#include <mutex>
#include <string>

namespace support {

/// Hears of the pool requests that our own code makes, on any thread: the base of AllocationCounter and
/// PoolBalance. It does not hear of the shared libraries' requests, nor of those to the interpreter's pools,
/// whose names begin with "lua-". The test's own strings and vectors are our code too.
class AllocationListener {
public:
    struct Allocation {
        mem::Pool const* pool;
        void const* block;
        size_t size;
        void const* codeAddr;
        char poolName[mem::Pool::maxNameLength + 1];

        /// One line, with the code address in the form that `addr2line -Cfie <program>` takes.
        std::string describe() const;
    };

    AllocationListener(AllocationListener const&) = delete;
    AllocationListener& operator=(AllocationListener const&) = delete;

protected:
    /// With a pool, only that one is heard, but from every caller and whatever its name.
    explicit AllocationListener(mem::Pool const* onlyPool) : _onlyPool(onlyPool) {}
    ~AllocationListener() = default;

    void startListening();
    void stopListening();

    /// The events come under this lock, and must not allocate from a pool.
    [[nodiscard]] static std::unique_lock<std::recursive_mutex> lock();

    virtual void onAllocated(Allocation const& allocation) = 0;
    virtual void onFreeing(mem::Pool const&, void const*) {}

    /// The block that was last announced as being freed lives on, because its reallocation failed.
    virtual void onKept(mem::Pool const&, void const*) {}

private:
    class Dispatcher;

    mem::Pool const* _onlyPool;
    AllocationListener* _next = nullptr;
};

/// Hides what this thread allocates during a scope, such as a test's own bookkeeping or a protocol message.
class IgnoreAllocations {
public:
    IgnoreAllocations();
    IgnoreAllocations(IgnoreAllocations const&) = delete;
    IgnoreAllocations& operator=(IgnoreAllocations const&) = delete;
    ~IgnoreAllocations();
};

/// Lets a listener keep containers without going through a pool.
template <class T>
struct HeapAllocator {
    using value_type = T;

    HeapAllocator() = default;
    template <class U>
    HeapAllocator(HeapAllocator<U> const&) {}

    T* allocate(size_t count) { return static_cast<T*>(std::malloc(count * sizeof(T))); }
    void deallocate(T* elements, size_t) { std::free(elements); }
    bool operator==(HeapAllocator const&) const = default;
};

} // namespace support
