#include "cstl/WeakHandle.h"

#include <algorithm>
#include <cstdint>
#include <mutex>

namespace cstl {

/// All live handles, chained by the 64-byte granule of their owner's address. Neighbouring granules have
/// neighbouring buckets, so a block of memory maps to one run of buckets.
class WeakHandleTable {
public:
    void link(WeakHandle& handle, void* object, void const* owner) {
        std::lock_guard const lock(_mutex);
        Bucket& bucket = _bucketOf(_granuleOf(owner));
        handle._owner = owner;
        handle._previous = nullptr;
        handle._next = bucket.load(std::memory_order_relaxed);
        if (handle._next) {
            handle._next->_previous = &handle;
        }
        bucket.store(&handle, std::memory_order_relaxed);
        handle._object.store(object, std::memory_order_release);
    }

    void unlink(WeakHandle& handle) {
        std::lock_guard const lock(_mutex);
        // Another thread may have killed it since the caller looked.
        if (handle.get()) {
            _kill(handle);
        }
    }

    void killRange(void const* block, size_t size) {
        auto const start = reinterpret_cast<uintptr_t>(block);
        uintptr_t const firstGranule = _granuleOf(block);
        uintptr_t const granules = (start + size - 1) / granuleSize - firstGranule + 1;
        for (uintptr_t i = 0; i < std::min<uintptr_t>(granules, bucketCount); ++i) {
            Bucket& bucket = _bucketOf(firstGranule + i);
            if (bucket.load(std::memory_order_relaxed)) {
                _killInBucket(bucket, start, size);
            }
        }
    }

private:
    using Bucket = std::atomic<WeakHandle*>;

    static constexpr size_t granuleSize = 64;
    static constexpr size_t bucketCount = 8192;

    static uintptr_t _granuleOf(void const* address) {
        return reinterpret_cast<uintptr_t>(address) / granuleSize;
    }
    Bucket& _bucketOf(uintptr_t granule) { return _buckets[granule % bucketCount]; }

    void _killInBucket(Bucket const& bucket, uintptr_t start, size_t size) {
        std::lock_guard const lock(_mutex);
        for (WeakHandle* handle = bucket.load(std::memory_order_relaxed); handle;) {
            WeakHandle* const next = handle->_next;
            if (reinterpret_cast<uintptr_t>(handle->_owner) - start < size) {
                _kill(*handle);
            }
            handle = next;
        }
    }

    void _kill(WeakHandle& handle) {
        if (handle._previous) {
            handle._previous->_next = handle._next;
        } else {
            _bucketOf(_granuleOf(handle._owner)).store(handle._next, std::memory_order_relaxed);
        }
        if (handle._next) {
            handle._next->_previous = handle._previous;
        }
        // Last, because the handle's thread may free it as soon as it reads as dead.
        handle._object.store(nullptr, std::memory_order_release);
    }

    // A standard mutex needs no construction, and objects die during static initialisation and destruction
    // too.
    std::mutex _mutex;
    Bucket _buckets[bucketCount] = {};
};

namespace {
constinit WeakHandleTable table;
}

void notifyDestroyed(void const* block, size_t size) {
    if (block && size != 0) {
        table.killRange(block, size);
    }
}

void WeakHandle::watch(void* object, void const* owner) {
    reset();
    if (object) {
        table.link(*this, object, owner);
    }
}

void WeakHandle::reset() {
    if (get()) {
        table.unlink(*this);
    }
}

} // namespace cstl
