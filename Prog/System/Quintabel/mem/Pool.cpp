/*
 * Holds the parts of a pool that all kinds share: its number and name, resizing with notice to the
 * allocation observer, the tie to its resources holder and the rationed warning about exhaustion.
 * The real work of resizing is left to the virtual alloc, realloc and deallocate's free.
 */
#include "mem/Pool.h"

#include "mem/PoolResourcesHolder.h"
#include "ovs/Log.h"
#include "str/CString.h"
#include "thread/Clock.h"

#include <array>

namespace mem {
namespace {

constinit std::atomic<uint32_t> nextPoolId{1};

/// Whoever uses a full pool asks it again and again, so a warning counts only after a second without one.
/// Pools that share a place here may silence each other.
bool mayLogExhaustion(uint32_t poolId) {
    constexpr int64_t pause = 1'000'000;
    static constinit std::array<std::atomic<int64_t>, 64> nextTimes{};
    int64_t const now = timer::getMicroseconds();
    // The exchange moves the deadline even when the answer is no. Failures at 0.0, 0.5 and 1.2 s
    // log once: the second moves the deadline to 1.5 s, the third to 2.2 s. Pools 1 and 65 share a
    // place.
    return now >= nextTimes[poolId % nextTimes.size()].exchange(now + pause);
}

} // namespace

constinit PoolPtr const PoolPtr::nullPoolPtr;

Pool::Pool(char const* name) : _id(nextPoolId++) {
    str::copy(_name, name ? name : "");
}

Pool::~Pool() {
    // Runs after the derived destructor, which may still need what the holder keeps. The pool's
    // own storage may go with this call, so no member may be used after it.
    if (_resourcesHolder) {
        _resourcesHolder->release();
    }
}

void* Pool::reallocate(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    if (size == 0) {
        deallocate(block, codeAddr, type);
        return nullptr;
    }
    AllocationObserver* const observer = AllocationObserver::current.load(std::memory_order_acquire);
    if (observer && block) {
        // Announced beforehand, because once realloc has released the old address another thread
        // may receive it. If realloc fails, onKept takes the announcement back.
        observer->onFreeing(*this, block);
    }
    void* const result =
        block ? realloc(block, size, alignment, codeAddr, type) : alloc(size, alignment, codeAddr, type);
    if (observer && result) {
        observer->onAllocated(*this, result, size, codeAddr);
    } else if (observer && block) {
        observer->onKept(*this, block);
    }
    return result;
}

void Pool::setResourcesHolder(detail::PoolResourcesHolder* holder) {
    _resourcesHolder = holder;
    if (holder) {
        holder->addRef();
    }
}

void Pool::_logExhaustion(size_t size) const {
    if (!mayLogExhaustion(_id)) {
        return;
    }
    OVS_LOG_WARNING("mem::Pool") << "Couldn't allocate " << size << " bytes in pool "
                                 << (*_name ? _name : "(no-name)")
                                 << " this=" << reinterpret_cast<uintptr_t>(this);
}

} // namespace mem
