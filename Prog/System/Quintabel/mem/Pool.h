#pragma once

#include "mem/AllocationObserver.h"
#include "mem/AllocationType.h"
#include "mem/CallSite.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace mem {

namespace detail {
class PoolResourcesHolder;
}
namespace pools {
class WrappingPool;
}

/// A named source of memory. Objects are made with the helpers of "mem/New.h", pools with the functions of
/// "mem/CreatePool.h".
///
/// A pool is held through PoolPtr. The last handle runs the destructor but never frees the pool's own
/// storage: that is static, its creator's, or given back by the pool's resources holder.
/// Each kind of pool says whether several threads may use it.
class Pool {
public:
    static constexpr size_t maxNameLength = 47;

    Pool(Pool const&) = delete;
    Pool& operator=(Pool const&) = delete;
    virtual ~Pool();

    /// Gives null for 0 bytes and, with a warning in the log, when the pool is exhausted.
    /// `alignment` is a power of two.
    [[nodiscard]] void* allocate(size_t size, size_t alignment, void const* codeAddr = callSite(),
                                 unsigned type = AT_LL_MEMORY);

    /// A null `block` allocates and a size of 0 frees. On failure the result is null and `block` stays valid.
    [[nodiscard]] void* reallocate(void* block, size_t size, size_t alignment,
                                   void const* codeAddr = callSite(), unsigned type = AT_LL_MEMORY);

    /// Ignores null.
    void deallocate(void* block, void const* codeAddr = callSite(), unsigned type = AT_LL_MEMORY);

    char const* getName() const { return _name; }

    /// Pools are numbered from 1 in the order of their construction.
    uint32_t getId() const { return _id; }

    /// Keeps `holder` referenced until this pool has been destroyed. Called at most once.
    void setResourcesHolder(detail::PoolResourcesHolder* holder);

    virtual char const* className() const = 0;

    /// This pool if it forwards to a host, otherwise null.
    virtual pools::WrappingPool* asWrapping() { return nullptr; }

    /// The raw operations, which wrappers call on their host: never with a null block, and nothing is logged.
    virtual void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) = 0;
    virtual void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr,
                          unsigned type) = 0;
    virtual void free(void* block, void const* codeAddr, unsigned type) = 0;

protected:
    /// A longer name is cut; null gives the empty name.
    explicit Pool(char const* name);

    [[gnu::cold]] void _logExhaustion(size_t size) const;

private:
    friend class PoolPtr;

    std::atomic<uint32_t> _references{0};
    uint32_t _id;
    detail::PoolResourcesHolder* _resourcesHolder = nullptr;
    char _name[maxNameLength + 1] = {};
};

/// A counted reference to a pool, or empty. Handles may be copied and dropped on any thread.
class PoolPtr {
public:
    /// What the creation functions hand out when they fail.
    static PoolPtr const nullPoolPtr;

    constexpr PoolPtr() = default;
    constexpr PoolPtr(std::nullptr_t) {}
    explicit PoolPtr(Pool* pool) : _pool(pool) { addRef(_pool); }
    PoolPtr(PoolPtr const& other) : PoolPtr(other._pool) {}
    PoolPtr(PoolPtr&& other) noexcept : _pool(std::exchange(other._pool, nullptr)) {}
    ~PoolPtr() { release(_pool); }

    PoolPtr& operator=(PoolPtr other) noexcept {
        std::swap(_pool, other._pool);
        return *this;
    }

    void reset() { release(std::exchange(_pool, nullptr)); }

    Pool* get() const { return _pool; }
    Pool* operator->() const { return _pool; }
    Pool& operator*() const { return *_pool; }
    explicit operator bool() const { return _pool != nullptr; }
    bool operator==(PoolPtr const&) const = default;

    /// Whether this is the only handle of its pool.
    bool isUnique() const { return _pool && _pool->_references == 1; }

    static void addRef(Pool* pool) {
        if (pool) {
            ++pool->_references;
        }
    }

    static void release(Pool* pool) {
        if (pool && --pool->_references == 0) {
            pool->~Pool();
        }
    }

private:
    Pool* _pool = nullptr;
};

/// The pool behind the global `new`, for everything that has no pool of its own. Any thread may use it.
/// Static initialisers may call this too: it starts the runtime when that has not happened yet.
PoolPtr const& defaultPool();

inline void* Pool::allocate(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    if (size == 0) {
        return nullptr;
    }
    void* const block = alloc(size, alignment, codeAddr, type);
    if (!block) [[unlikely]] {
        _logExhaustion(size);
    } else if (auto* observer = AllocationObserver::current.load(std::memory_order_acquire)) [[unlikely]] {
        observer->onAllocated(*this, block, size, codeAddr);
    }
    return block;
}

inline void Pool::deallocate(void* block, void const* codeAddr, unsigned type) {
    if (!block) {
        return;
    }
    if (auto* observer = AllocationObserver::current.load(std::memory_order_acquire)) [[unlikely]] {
        observer->onFreeing(*this, block);
    }
    free(block, codeAddr, type);
}

} // namespace mem
