/*
 * Runs the same demands against a table of pool kinds. Each Kind holds a function that makes a
 * fresh pool and the limits within which it is tested. The EveryPool fixture sets the kind's
 * arguments first; a test then makes the pool, works on it and compares its capacity or the live
 * blocks before and after. Separate death tests are built when AddressSanitizer is on.
 */
#include "mem/ResourcesHolders.h"
#include "mem/ext/smallobj/SmallObjPool.h"
#include "mem/pools/BufferPool.h"
#include "mem/pools/CrtPool.h"
#include "mem/pools/DebugPool.h"
#include "mem/pools/ExternalBufferPool.h"
#include "mem/pools/MultiPool.h"
#include "tests/mem/PoolFixtures.h"
#include "tests/support/log/OutputCapture.h"
#include "tests/support/memory/PoolBalance.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstring>
#include <random>
#include <thread>

// What every kind of pool must do, whatever its insides.
namespace {

using namespace mem;
using namespace mem::pools;
using support::bufferPool;

constexpr size_t poolBytes = 48 * 1024;

/// A pool of a class that has no creation function, freed with its last handle.
template <class P, class... Args>
PoolPtr heapPool(Args&&... args) {
    // Pool and holder share one block from the default pool, so the holder is given the address of
    // the block and can free both together.
    struct Block {
        detail::PRH_SingleAllocationFromHostPool holder{this, defaultPool(), AT_SCALAR};
        alignas(P) std::byte storage[sizeof(P)];
    };
    Block* const block = create<Block>(defaultPool());
    P* const pool = new (block->storage) P(std::forward<Args>(args)...);
    // Must come before the first handle, because dropping the last one is what frees the block.
    pool->setResourcesHolder(&block->holder);
    return PoolPtr(pool);
}

PoolPtr fixedPool() {
    PoolPtr pool;
    createFixedSizePool(pool, "test", 100, 48, defaultPool());
    return pool;
}

PoolPtr multiFixedPool() {
    SizeClassConfig const classes[] = {{1024, 12, -1}, {4096, 24, 16}, {4096, 128, -1}};
    PoolPtr pool;
    createMultiFixedSizePool(pool, "test", bufferPool(poolBytes), classes, std::size(classes));
    return pool;
}

PoolPtr trackingPool() {
    PoolPtr pool;
    createTrackingPool(pool, "test", 1000, bufferPool(poolBytes));
    return pool;
}

PoolPtr externalPool() {
    // Static, since the returned pool goes on using the range and the lock. Two such pools at once
    // would share both.
    static std::byte range[poolBytes];
    static thread::CriticalSection lock;
    return heapPool<ExternalBufferPool>(range, sizeof(range), 4096, &lock, "test");
}

PoolPtr poolInsideOddBuffer() {
    alignas(8) static std::byte buffer[poolBytes];
    PoolPtr pool;
    // The odd start and end make the pool find its own aligned range. The last argument is false
    // here, unlike in bufferPool(), and the kind runs on one thread.
    createBufferPool(pool, "test", buffer + 1, sizeof(buffer) - 2, false);
    return pool;
}

struct Kind {
    char const* name;
    PoolPtr (*make)();
    char const* arguments = "";
    size_t largestSize = 700;
    size_t largestAlignment = 64;
    int threadCount = 4;
    // False for pools whose reallocate() gives null for a live block; the test then expects at
    // most 10 resizes.
    bool resizes = true;
    // Without a bound capacityOf() would not end in reasonable time, so it is skipped.
    bool isBounded = true;
};

// GoogleTest uses this for the test names too, so a name may hold just letters, digits and
// underscores.
void PrintTo(Kind const& kind, std::ostream* stream) {
    *stream << kind.name;
}

// The fixed kinds stay within their blocks of 48 bytes, whose largest power-of-two divisor is 16.
// Where wrappers are wanted, the arguments end in "test", the name given to the pool.
Kind const kinds[] = {
    {.name = "Crt", .make = [] { return heapPool<CrtPool>("test"); }, .isBounded = false},
    {.name = "Buffer", .make = [] { return bufferPool(poolBytes); }},
    {.name = "BufferInsideCallers", .make = poolInsideOddBuffer, .threadCount = 1},
    {.name = "BufferWrapped", .make = [] { return bufferPool(poolBytes); }, .arguments = "-mdtest -mmtest"},
    {.name = "Fixed", .make = fixedPool, .largestSize = 48, .largestAlignment = 16},
    {.name = "FixedWrapped",
     .make = fixedPool,
     .arguments = "-mdtest",
     .largestSize = 48,
     .largestAlignment = 16},
    {.name = "MultiFixed", .make = multiFixedPool, .largestSize = 200},
    {.name = "Multi",
     .make =
         [] {
             // The 999-byte member soon fills and the empty handle offers nothing, so requests
             // must pass on to the third.
             return heapPool<MultiPool>("test",
                                        MultiPool::Members{bufferPool(999), {}, bufferPool(poolBytes)});
         }},
    {.name = "External", .make = externalPool, .resizes = false},
    {.name = "DebugWithGuards",
     .make = [] { return heapPool<DebugPool>(bufferPool(poolBytes), "test", 5, 7); }},
    {.name = "Tracking", .make = trackingPool},
    {.name = "SmallObject",
     .make = [] { return heapPool<ext::smallobj::SmallObjPool>(bufferPool(poolBytes), 256, 64, 8); },
     .largestSize = 80,
     .largestAlignment = 8,
     .threadCount = 1,
     .resizes = false},
};

/// One thread's share of a random run. Every block is filled with a pattern that must survive until it is
/// freed.
class RandomRun {
public:
    RandomRun(Pool& pool, Kind const& kind, unsigned seed) : _pool(pool), _kind(kind), _random(seed) {}

    void run() {
        for (int step = 0; step < 4000 && !testing::Test::HasFailure(); ++step) {
            Slot& slot = _slots[_random() % std::size(_slots)];
            if (!slot.block || _random() % 3 == 0) {
                _resize(slot);
            } else {
                _free(slot);
            }
        }
        for (Slot& slot : _slots) {
            _free(slot);
        }
    }

    int allocations() const { return _allocations; }
    int resizes() const { return _resizes; }

private:
    struct Slot {
        uint8_t* block = nullptr;
        size_t size = 0;
        uint8_t pattern = 0;
    };

    static bool _isIntact(Slot const& slot) {
        for (size_t i = 0; i < slot.size; ++i) {
            if (slot.block[i] != static_cast<uint8_t>(slot.pattern + i)) {
                return false;
            }
        }
        return true;
    }

    void _resize(Slot& slot) {
        size_t const size = 1 + _random() % _kind.largestSize;
        // bit_width(64) is 7, so the shift is 0 to 6 and the alignment a power of two from 64 down
        // to 1.
        size_t const alignment =
            _kind.largestAlignment >> (_random() % std::bit_width(_kind.largestAlignment));
        auto* const block = static_cast<uint8_t*>(_pool.reallocate(slot.block, size, alignment));
        // On failure the slot keeps its old block, whose pattern is checked later, so a failed
        // resize must not harm it.
        if (!block) {
            return;
        }
        ++(slot.block ? _resizes : _allocations);
        EXPECT_TRUE(support::isAligned(block, alignment));
        // Only the common length survives a resize. A fresh slot has size 0, so nothing is
        // compared.
        EXPECT_TRUE(_isIntact({block, std::min(size, slot.size), slot.pattern}));

        slot = {block, size, static_cast<uint8_t>(_random())};
        for (size_t i = 0; i < size; ++i) {
            block[i] = static_cast<uint8_t>(slot.pattern + i);
        }
    }

    // Empty slots come here too when the run ends, so deallocate() must accept null.
    void _free(Slot& slot) {
        EXPECT_TRUE(_isIntact(slot));
        _pool.deallocate(slot.block);
        slot = {};
    }

    Pool& _pool;
    Kind const& _kind;
    std::minstd_rand _random;
    Slot _slots[96];
    int _allocations = 0;
    int _resizes = 0;
};

class EveryPool : public testing::TestWithParam<Kind> {
protected:
    /// How many blocks the pool gives before it answers null.
    static size_t capacityOf(Pool& pool) {
        std::vector<void*> blocks;
        while (void* const block = pool.allocate(40, 4)) {
            blocks.push_back(block);
        }
        for (void* const block : blocks) {
            pool.deallocate(block);
        }
        return blocks.size();
    }

    support::ScopedArguments _arguments{GetParam().arguments};
    support::OutputCapture _leakReports;
};

TEST_P(EveryPool, SurvivesARandomRunAndLosesNoMemory) {
    Kind const& kind = GetParam();
    PoolPtr const pool = kind.make();
    size_t const capacity = kind.isBounded ? capacityOf(*pool) : 0;

    // Counted over all threads, because one may get nothing while the others hold a small pool's every block.
    std::atomic<int> allocations = 0;
    std::atomic<int> resizes = 0;
    std::vector<std::jthread> threads;
    for (int index = 0; index < kind.threadCount; ++index) {
        threads.emplace_back([&, index] {
            // Seeds start at 1: minstd_rand turns 0 into 1, and two threads would repeat the same
            // run.
            RandomRun run(*pool, kind, index + 1);
            run.run();
            allocations += run.allocations();
            resizes += run.resizes();
        });
    }
    // Joins the threads; the totals and the second capacity count are valid only after that.
    threads.clear();
    EXPECT_GT(allocations, 100);
    EXPECT_EQ(resizes > 10, kind.resizes);

    if (kind.isBounded) {
        // The small-object pool's tables may have settled elsewhere, at the cost of a few blocks.
        EXPECT_GE(capacity, 100u);
        // The capacity must be the same as before, so a leaked block or an unmerged gap shows up.
        EXPECT_NEAR(capacityOf(*pool), capacity, pool->getName() == std::string("lua-SmallObjPool") ? 32 : 0);
    }
}

TEST_P(EveryPool, RefusesSizesThatWouldWrapAndReturnsAllItTook) {
    support::PoolBalance balance;
    {
        PoolPtr const pool = GetParam().make();
        auto* const kept = static_cast<char*>(std::memcpy(pool->allocate(5, 4), "kept", 5));
        // These distances below the limit are small enough that adding a header or rounding up
        // could wrap to a small size.
        for (size_t const below : {0, 1, 3, 7, 15, 16, 31, 32, 63, 64, 100}) {
            for (size_t const alignment : {1, 4, 64}) {
                EXPECT_EQ(pool->allocate(impossibleSize - below, alignment), nullptr);
                EXPECT_EQ(pool->reallocate(kept, impossibleSize - below, alignment), nullptr);
            }
        }
        EXPECT_STREQ(kept, "kept");
        EXPECT_EQ(pool->allocate(0, 4), nullptr);
        EXPECT_EQ(pool->reallocate(nullptr, 0, 4), nullptr);
        // Size 0 frees the block, so nothing is left to release before the pool goes.
        EXPECT_EQ(pool->reallocate(kept, 0, 4), nullptr);
    }
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

INSTANTIATE_TEST_SUITE_P(, EveryPool, testing::ValuesIn(kinds), testing::PrintToStringParamName());

#ifdef __SANITIZE_ADDRESS__
TEST(PoolPoisoningDeathTest, TheSanitizerSeesFaultsInsidePools) {
    PoolPtr const pools[] = {defaultPool(), bufferPool(poolBytes), fixedPool(),
                             heapPool<ext::smallobj::SmallObjPool>(defaultPool(), 256, 64, 8)};
    for (PoolPtr const& pool : pools) {
        SCOPED_TRACE(pool->className());
        void* const block = pool->allocate(24, 8);
        auto* const bytes = static_cast<char volatile*>(block);
        // Index 24 is the first byte past the request, although the fixed pool's block is 48 bytes
        // long. The write happens in a child process, so the block stays usable here.
        EXPECT_DEATH(bytes[24] = 1, "AddressSanitizer");
        pool->deallocate(block);
        EXPECT_DEATH(bytes[0] = 1, "AddressSanitizer");
    }
}
#endif

} // namespace
