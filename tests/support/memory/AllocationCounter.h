#pragma once

#include "tests/support/memory/AllocationListener.h"

#include <vector>

namespace support {

/// Counts our own code's allocations and reallocations, in any pool and on any thread, while it lives.
///
///     support::AllocationCounter allocations;
///     event.emit(1);
///     EXPECT_EQ(allocations.count(), 0u) << allocations.report();
class AllocationCounter final : private AllocationListener {
public:
    /// With a pool, counts only the requests made to that one.
    explicit AllocationCounter(mem::PoolPtr const& onlyPool = nullptr);
    ~AllocationCounter();

    size_t count() const;
    size_t bytes() const;

    /// Who made the first few.
    std::string report() const;

    void reset();

private:
    void onAllocated(Allocation const& allocation) override;

    size_t _count = 0;
    size_t _bytes = 0;
    std::vector<Allocation, HeapAllocator<Allocation>> _firstFew;
};

} // namespace support
