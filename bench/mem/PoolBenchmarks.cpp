#include "mem/CreatePool.h"
#include "mem/ext/smallobj/SmallObjPool.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <random>
#include <span>
#include <thread>
#include <vector>

// Each pool beside the C library's heap, under the same workloads. An item is one allocation and its free.
namespace {

constexpr size_t heapBytes = 32 << 20;
constexpr size_t alignment = 8;
constexpr size_t equalSize = 64;
constexpr size_t largestMixedSize = 160;
constexpr size_t mostLiveBlocks = 1 << 16;

/// Lets fragmentation settle before the clock runs.
constexpr int warmUpCycles = 200;

struct Malloc {
    void* allocate(size_t size) { return std::malloc(size); }
    void deallocate(void* block, size_t) { std::free(block); }
};

struct ThroughHandle {
    void* allocate(size_t size) { return pool->allocate(size, alignment); }
    void deallocate(void* block, size_t) { pool->deallocate(block); }

    mem::PoolPtr pool;
};

struct Default : ThroughHandle {
    Default() { pool = mem::defaultPool(); }
};

struct FixedSize : ThroughHandle {
    FixedSize() { mem::createFixedSizePool(pool, "bench", mostLiveBlocks, equalSize, mem::defaultPool()); }
};

struct Buffer : ThroughHandle {
    Buffer() { mem::createBufferPool(pool, "bench", heapBytes, mem::defaultPool(), false); }
};

struct LockedBuffer : ThroughHandle {
    LockedBuffer() { mem::createBufferPool(pool, "bench", heapBytes, mem::defaultPool(), true); }
};

/// As the script host sets it up and calls it.
struct SmallObject {
    void* allocate(size_t size) { return pool.alloc(size, alignment, nullptr, mem::AT_LL_MEMORY); }
    void deallocate(void* block, size_t size) { pool.freeSized(block, size); }

    LockedBuffer host;
    mem::ext::smallobj::SmallObjPool pool{host.pool, 4096, 1024, alignment};
};

enum class Sizes { Equal, Mixed };

struct Block {
    void* address = nullptr;
    size_t size = 0;
};

std::vector<Block> planBlocks(size_t count, Sizes sizes) {
    // Locks are cheaper in a process that has never had a second thread, and the game has several.
    std::thread([] {}).join();

    std::mt19937 random(1);
    std::vector<Block> blocks(count);
    for (Block& block : blocks) {
        block.size = sizes == Sizes::Equal ? equalSize : 16 + random() % (largestMixedSize - 15);
    }
    return blocks;
}

template <class Allocator>
void fill(Allocator& allocator, Block& block) {
    block.address = allocator.allocate(block.size);
    *static_cast<char volatile*>(block.address) = 1;
}

/// Short-lived objects: allocates a batch, then frees it in the same order.
template <class Allocator, Sizes sizes>
void poolBatch(benchmark::State& state) {
    Allocator allocator;
    std::vector<Block> blocks = planBlocks(state.range(0), sizes);
    for (auto _ : state) {
        for (Block& block : blocks) {
            fill(allocator, block);
        }
        for (Block const& block : blocks) {
            allocator.deallocate(block.address, block.size);
        }
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

/// A standing population: a random eighth of it dies and is replaced, as in a collector's cycle.
template <class Allocator, Sizes sizes>
void poolChurn(benchmark::State& state) {
    Allocator allocator;
    std::vector<Block> const plan = planBlocks(state.range(0), sizes);
    std::vector<Block> blocks = plan;
    for (Block& block : blocks) {
        fill(allocator, block);
    }
    std::shuffle(blocks.begin(), blocks.end(), std::mt19937(2));

    size_t const victimCount = blocks.size() / 8;
    std::minstd_rand random(3);
    auto const cycle = [&] {
        std::span const victims(&blocks[random() % (blocks.size() - victimCount)], victimCount);
        for (Block const& block : victims) {
            allocator.deallocate(block.address, block.size);
        }
        // New sizes, or every hole would find its exact match.
        Block const* model = &plan[random() % (plan.size() - victimCount)];
        for (Block& block : victims) {
            block.size = (model++)->size;
            fill(allocator, block);
        }
    };
    for (int round = 0; round < warmUpCycles; ++round) {
        cycle();
    }
    for (auto _ : state) {
        cycle();
    }
    for (Block const& block : blocks) {
        allocator.deallocate(block.address, block.size);
    }
    state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(victimCount));
}

#define BENCHMARK_POOL(Allocator, sizes)                                                                     \
    BENCHMARK_TEMPLATE(poolBatch, Allocator, sizes)->Arg(4)->Arg(256);                                       \
    BENCHMARK_TEMPLATE(poolChurn, Allocator, sizes)->Arg(4096)->Arg(mostLiveBlocks)

BENCHMARK_POOL(Malloc, Sizes::Equal);
BENCHMARK_POOL(FixedSize, Sizes::Equal);
BENCHMARK_POOL(Malloc, Sizes::Mixed);
BENCHMARK_POOL(Default, Sizes::Mixed);
BENCHMARK_POOL(Buffer, Sizes::Mixed);
BENCHMARK_POOL(LockedBuffer, Sizes::Mixed);
BENCHMARK_POOL(SmallObject, Sizes::Mixed);

} // namespace
