/*
 * Keeps running totals of the allocations it is told of, plus copies of the first 16 for the
 * report. Events arrive with the listeners' lock held, so the readers take the same lock.
 */
#include "tests/support/memory/AllocationCounter.h"

namespace support {
namespace {

constexpr size_t reportedAllocations = 16;

} // namespace

AllocationCounter::AllocationCounter(mem::PoolPtr const& onlyPool) : AllocationListener(onlyPool.get()) {
    // Starts in the body, when the members that an event touches already exist.
    startListening();
}

AllocationCounter::~AllocationCounter() {
    stopListening();
}

size_t AllocationCounter::count() const {
    auto const guard = lock();
    return _count;
}

size_t AllocationCounter::bytes() const {
    auto const guard = lock();
    return _bytes;
}

std::string AllocationCounter::report() const {
    // The growing text may itself allocate; counting that could append to the list during the
    // loop.
    IgnoreAllocations const ignore;
    auto const guard = lock();
    std::string text;
    for (Allocation const& allocation : _firstFew) {
        text += allocation.describe();
    }
    return text;
}

void AllocationCounter::reset() {
    auto const guard = lock();
    _count = 0;
    _bytes = 0;
    _firstFew.clear();
}

void AllocationCounter::onAllocated(Allocation const& allocation) {
    ++_count;
    _bytes += allocation.size;
    if (_firstFew.size() < reportedAllocations) {
        _firstFew.push_back(allocation);
    }
}

} // namespace support
