/*
 * Tests the traits that set the pool classes apart, by building each on a small buffer or host of
 * known size and comparing exact addresses, counts and log texts. The expected offsets depend on
 * the order of the calls, as each allocation changes what the next one gets. A buffer is declared
 * before its pool and so outlives it.
 */
#include "mem/ext/smallobj/SmallObjPool.h"
#include "mem/pools/BufferPool.h"
#include "mem/pools/ExternalBufferPool.h"
#include "mem/pools/MultiFixedSizePool.h"
#include "mem/pools/NullPool.h"
#include "tests/mem/PoolFixtures.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <thread>

namespace {

using namespace mem;
using namespace mem::pools;
using namespace mem::ext::smallobj;
using support::LocalPool;

std::byte* bytes(void* block) {
    return static_cast<std::byte*>(block);
}

TEST(Pool, IsNumberedNamedAndLogsItsExhaustion) {
    LocalPool<NullPool> const first(std::string(60, 'n').c_str());
    LocalPool<NullPool> const second(nullptr);
    EXPECT_EQ(second->getId(), first->getId() + 1);
    EXPECT_EQ(first->getName(), std::string(47, 'n'));
    EXPECT_STREQ(second->getName(), "");

    support::LogCapture log;
    Pool& shared = NullPool::defaultInstance;
    EXPECT_EQ(PoolPtr(&shared)->allocate(12, 4), nullptr);
    EXPECT_EQ(shared.allocate(14, 4), nullptr) << "silently, so soon after the other";
    EXPECT_EQ(shared.reallocate(nullptr, 13, 4), nullptr) << "silently, and after the handle has gone";
    std::string const text = "Couldn't allocate 12 bytes in pool Default instance this=" +
                             std::to_string(reinterpret_cast<uintptr_t>(&shared));
    EXPECT_THAT(log.lines(), testing::ElementsAre(support::LogLine{ovs::MSG_WARNING, "mem::Pool", text}));
    EXPECT_EQ(second->allocate(12, 4), nullptr);
    EXPECT_TRUE(log.contains("in pool (no-name) this="));
}

TEST(BufferPool, TheSmallestServesOneSmallBlock) {
    alignas(4) std::byte buffer[BufferPool::minimumSize()];
    BufferPool pool(buffer, sizeof(buffer), nullptr, "small");
    EXPECT_EQ(pool.allocate(17, 1), nullptr);
    // The pool keeps 48 bytes before the first block. The 16 bytes use up the rest, so even one
    // more byte is refused.
    EXPECT_EQ(pool.allocate(16, 1), buffer + 48);
    EXPECT_EQ(pool.allocate(1, 1), nullptr);
}

TEST(BufferPool, ResizesInPlaceReusesTheLatestFreeAndMergesInAnyOrder) {
    alignas(4) std::byte buffer[1024];
    BufferPool pool(buffer, sizeof(buffer), nullptr, "test");
    size_t const whole = pool.getFreeSize();
    std::array<int, 4> order{0, 1, 2, 3};
    do {
        // A size is rounded up to a multiple of 4 and carries 16 bytes of overhead: 61 becomes 64
        // + 16 = 80, as does 64. The last block takes exactly what the other three leave.
        void* const blocks[] = {pool.allocate(61, 4), pool.allocate(64, 4), pool.allocate(64, 4),
                                pool.allocate(whole - 3 * 80, 4)};
        ASSERT_EQ(pool.getFreeSize(), 0u);
        for (int const index : order) {
            pool.deallocate(blocks[index]);
        }
        // Starting from the sorted order, the loop tries all 24 orders of freeing. Getting the
        // whole size back means that no split remains, since each would cost its 16 bytes.
        ASSERT_EQ(pool.getFreeSize(), whole);
    } while (std::ranges::next_permutation(order).found);

    void* const first = pool.allocate(100, 4);
    void* const second = pool.allocate(100, 4);
    size_t const free = pool.getFreeSize();
    // Shrinking 100 to 84 releases 16 bytes, just the overhead of a free block, so nothing
    // changes. Shrinking to 80 releases 20, of which 4 are usable.
    EXPECT_EQ(pool.reallocate(first, 84, 4), first);
    EXPECT_EQ(pool.getFreeSize(), free) << "16 bytes are too few for a free block";
    EXPECT_EQ(pool.reallocate(first, 80, 4), first);
    EXPECT_EQ(pool.getFreeSize(), free + 4);
    EXPECT_EQ(pool.reallocate(second, 301, 4), second);
    EXPECT_EQ(pool.getUsedSize(), 80u + 304u);
    EXPECT_EQ(pool.getTotalSize(), pool.getUsedSize() + pool.getFreeSize());

    // Growth in place fails because second follows closely, so the data moves behind it. The old
    // space, freed last, is the first to serve the next request.
    EXPECT_GT(pool.reallocate(first, 200, 4), second);
    EXPECT_EQ(pool.allocate(8, 4), first);
}

TEST(FixedSizePool, DerivesItsGeometry) {
    struct Case {
        size_t blockSize, askedAlignment, size, alignment, count;
    };
    alignas(64) std::byte buffer[200];
    // Rows hold block size and asked alignment (0 for none), then the expected size, alignment and
    // count. Sizes round up to a multiple of the alignment, which is at least 4. With none asked,
    // the alignment is the largest power of two that divides the rounded size: 12 gives 4, 48
    // gives 16. The count is 200 / size, rounded down: 200 / 12 gives 16.
    for (Case const& c : {Case{6, 0, 8, 8, 25},
                          {12, 0, 12, 4, 16},
                          {48, 0, 48, 16, 4},
                          {0, 0, 4, 4, 50},
                          {64, 1, 64, 4, 3},
                          {12, 16, 16, 16, 12},
                          {200, 0, 200, 8, 1},
                          {204, 0, 204, 4, 0}}) {
        SCOPED_TRACE(c.blockSize);
        FixedSizePool pool =
            c.askedAlignment ? FixedSizePool(buffer, sizeof(buffer), c.blockSize, c.askedAlignment, "test")
                             : FixedSizePool(buffer, sizeof(buffer), c.blockSize, "test");
        EXPECT_EQ(pool.allocate(c.size + 1, 1), nullptr);
        EXPECT_EQ(pool.allocate(1, 2 * c.alignment), nullptr);
        for (uint32_t index = 0; index < c.count; ++index) {
            EXPECT_EQ(pool.getFreeCount(), c.count - index);
            EXPECT_EQ(pool.allocate(c.size, c.alignment), buffer + index * c.size);
            EXPECT_EQ(pool._indexOf(buffer + index * c.size), index);
        }
        EXPECT_EQ(pool._popBlock(), nullptr);
    }
}

TEST(FixedSizePool, NeverGivesOneBlockToTwoThreads) {
    alignas(4) std::byte buffer[3 * sizeof(int)];
    FixedSizePool pool(buffer, sizeof(buffer), sizeof(int), "contended");
    std::atomic<int> holders[3] = {};
    std::atomic<int> clashes = 0;
    auto const work = [&] {
        for (int round = 0; round < 50'000; ++round) {
            void* const blocks[] = {pool._popBlock(), pool._popBlock()};
            for (void* const block : blocks) {
                // The count before the increment must be 0; any other value means that the block
                // has two holders.
                clashes += block && holders[pool._indexOf(block)]++ != 0;
            }
            for (void* const block : blocks) {
                if (block) {
                    *static_cast<int*>(block) = -1;
                    // The count drops before the push, since another thread may pop the block at
                    // once and would see a false clash.
                    --holders[pool._indexOf(block)];
                    pool._pushBlock(block);
                }
            }
        }
    };
    { std::jthread const threads[] = {std::jthread(work), std::jthread(work), std::jthread(work)}; }
    EXPECT_EQ(clashes, 0);
    EXPECT_EQ(pool.getFreeCount(), 3u);
}

TEST(MultiFixedSizePool, AnExhaustedClassFallsBackOnTheHostRatherThanOnTheNextClass) {
    SizeClassConfig const classes[] = {{16, 16, -1}, {128, 64, 4}};
    alignas(16) std::byte buffers[16 + 128];
    MultiFixedSizePool pool(PoolPtr(&NullPool::defaultInstance), "test", classes, buffers);
    EXPECT_EQ(pool.allocate(10, 4), buffers);
    EXPECT_EQ(pool.allocate(10, 4), nullptr);
    EXPECT_EQ(pool.allocate(20, 8), nullptr);
    // The move into the 64-byte class frees the only 16-byte block, which the next call gets
    // again.
    EXPECT_EQ(pool.reallocate(buffers, 20, 4), buffers + 16);
    EXPECT_EQ(pool.allocate(10, 4), buffers);
}

TEST(ExternalBufferPool, NeverTouchesItsRangeAndNeedsADescriptorForEachSplit) {
    auto* const unmapped = reinterpret_cast<std::byte*>(0x100);
    ExternalBufferPool pool(unmapped, 0x100, 2, nullptr, "device");
    support::LogCapture log;
    void* const first = pool.allocate(16, 4);
    EXPECT_EQ(first, unmapped);
    // One descriptor holds the 16 used bytes and the other the free 240. Cutting 24 from these
    // would need a third, so the request fails despite the room.
    EXPECT_EQ(pool.allocate(24, 4), nullptr);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR,
                             "There is a free memory chunk of requested size 24, but there are no "
                             "blocks to satisfy the request; increase blockCount"));
    pool.deallocate(unmapped + 4);
    EXPECT_EQ(pool.allocate(0x100, 4), nullptr) << "a stray address frees nothing";
    pool.deallocate(first);
    // Freeing merged the range into one chunk again. Taking 24 leaves 232, and the last request
    // fits that remainder exactly, with no split.
    EXPECT_EQ(pool.allocate(24, 4), unmapped);
    EXPECT_EQ(pool.allocate(0x100 - 24, 4), unmapped + 24);
}

TEST(FixedAllocator, SizesItsChunksByThePageAndKeepsOneEmptyChunk) {
    // A chunk holds page size / block size blocks, kept between 8 and 255: 4096 / 4 = 1024 becomes
    // 255, 4096 / 20 gives 204, and 4096 / 1024 = 4 becomes 8.
    for (auto const& [blockSize, perChunk] : {std::pair<size_t, size_t>{4, 255}, {20, 204}, {1024, 8}}) {
        FixedAllocator allocator;
        allocator.initialize(blockSize, 4096, defaultPool(), 4);
        EXPECT_EQ(allocator.getBlocksPerChunk(), perChunk);

        std::vector<void*> blocks(10 * perChunk);
        std::ranges::generate(blocks, [&] { return allocator.allocate(); });
        EXPECT_EQ(allocator.getChunkCount(), 10u);
        EXPECT_FALSE(allocator.trimEmptyChunk());
        EXPECT_FALSE(allocator.deallocate(&allocator));

        // A gap in an old chunk is filled before a new chunk is taken.
        EXPECT_TRUE(allocator.deallocate(blocks[1]));
        EXPECT_EQ(allocator.allocate(), blocks[1]);

        EXPECT_TRUE(std::ranges::all_of(blocks, [&](void* block) { return allocator.deallocate(block); }));
        // Nine of the ten emptied chunks have gone back and one waits for reuse until it is
        // trimmed. The chunk list then shrinks once, and the allocator still works after that.
        EXPECT_EQ(allocator.getChunkCount(), 1u);
        EXPECT_TRUE(allocator.trimEmptyChunk());
        EXPECT_TRUE(allocator.trimChunkList());
        EXPECT_FALSE(allocator.trimChunkList());
        EXPECT_NE(allocator.allocate(), nullptr);
    }
}

TEST(SmallObjAllocator, ServesSmallSizesFromChunksAndLargeOnesFromThePool) {
    PoolPtr const host = support::bufferPool(64 * 1024);
    SmallObjAllocator allocator(host, 4096, 1024, 4);
    // Each size is paired with the distance between neighbours: 0 takes 4 bytes and 5 takes 8.
    for (auto const& [size, stride] : {std::pair{0, 4}, {5, 8}, {1024, 1024}}) {
        std::byte* const first = bytes(allocator.allocate(size));
        EXPECT_EQ(allocator.allocate(size), first + stride);
        allocator.deallocate(first, 100);
        EXPECT_EQ(allocator.allocate(size), first + 2 * stride) << "a free of the wrong size does nothing";
        allocator.deallocate(first, size);
        EXPECT_EQ(allocator.allocate(size), first);
    }

    support::PoolBalance balance(host);
    void* const large[] = {allocator.allocate(1025), allocator.allocate(1025)};
    EXPECT_EQ(balance.liveBytes(), 2 * 1025u);
    allocator.deallocate(large[0], 1025);
    allocator.deallocate(large[1]);
    EXPECT_EQ(balance.liveBytes(), 0u);
}

TEST(SmallObjAllocator, GivesUpOtherSizesEmptyChunksWhenThePoolIsExhausted) {
    SmallObjAllocator allocator(support::bufferPool(7 * 1024), 4096, 64, 32);
    void* const block = allocator.allocate(32);
    // The 7 KiB host has room for one 4 KiB chunk, not for two. Once the 32-byte chunk is empty,
    // the allocator returns it to make room for a 64-byte one.
    EXPECT_EQ(allocator.allocate(64), nullptr);
    allocator.deallocate(block, 32);
    EXPECT_NE(allocator.allocate(64), nullptr);
}

} // namespace
