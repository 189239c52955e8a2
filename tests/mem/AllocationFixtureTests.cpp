/*
 * Makes known allocations and checks that AllocationCounter and PoolBalance report exactly those.
 * The cases cover foreign code, the interpreter's pool, other threads and resizes that fail.
 */
#include "tests/mem/PoolFixtures.h"
#include "tests/mem/library/ForeignLibrary.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/memory/PoolBalance.h"

#include <gmock/gmock.h>

#include <thread>

// Many other tests pass when these fixtures see nothing, so they must be shown to see.
namespace {

void growAString() {
    // 100 characters exceed the string's built-in storage, so a call makes one heap allocation.
    std::string().reserve(100);
}

TEST(AllocationCounter, CountsOurOwnCodeWhereverItRunsAndNobodyElse) {
    mem::PoolPtr const ours = support::bufferPool(256, "ours");
    mem::PoolPtr const interpreters = support::bufferPool(256, "lua-heap");
    support::AllocationCounter allocations;

    foreign::allocateForItself();
    interpreters->deallocate(interpreters->allocate(8, 4));
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();

    // Allocating 8 and resizing to 24 count as two allocations, 32 bytes together. The two strings
    // below bring the count to 4, wherever the callback is called from.
    ours->deallocate(ours->reallocate(ours->allocate(8, 4), 24, 4));
    EXPECT_EQ(allocations.bytes(), 32u);
    growAString();
    foreign::callBack(growAString);
    EXPECT_EQ(allocations.count(), 4u);
    EXPECT_THAT(allocations.report(), testing::StartsWith("8 bytes from pool 'ours-buffer'"));

    allocations.reset();
    {
        // The exemption covers this thread, including what starting a thread allocates here. The
        // string grown on the other thread still counts.
        support::IgnoreAllocations const onThisThread;
        std::thread(growAString).join();
    }
    EXPECT_EQ(allocations.count(), 1u) << allocations.report();
}

TEST(PoolBalance, AnOlderBlocksFreeHidesNoLeakAndAFailedResizeLosesNone) {
    mem::PoolPtr const pool = support::bufferPool(256);
    void* const older = pool->allocate(8, 4);
    support::PoolBalance balance;

    void* const block = pool->allocate(12, 4);
    // This block predates the balance, so freeing it must not be set against the 12 bytes still in
    // use.
    pool->deallocate(older);
    // 1000 bytes do not fit into the pool of 256. The failed resize leaves the old block valid, so
    // it still counts and can be resized again.
    EXPECT_EQ(pool->reallocate(block, 1000, 4), nullptr);
    EXPECT_EQ(balance.liveBytes(), 12u);
    pool->deallocate(pool->reallocate(block, 50, 4));
    EXPECT_EQ(balance.liveBlocks(), 0u);
}

} // namespace
