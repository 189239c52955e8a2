/*
 * Times loading an image of linked objects, once with the loader working directly on a buffer and
 * once by name through the data manager. The image is described once, on first use, and both
 * benchmarks share it; each writes it to a temporary folder before its loop starts.
 */
#include "cstl/ArrayRuntime.h"
#include "datacompile/Loader.h"
#include "datamng/LoadFile.h"
#include "tests/support/data/AlignedImage.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tools/builder/Image.h"

#include <benchmark/benchmark.h>

#include <cstdio>

// Loading an image of 100,000 objects, beside only reading its bytes from the page cache.
namespace bench {

/// A typical small object: a virtual table, a link to another object, an array and some plain fields.
struct Node {
    // The constructor sets neither position nor weight, whose values come with the image. Only the
    // array and the link need work, and the object then records itself with the input.
    explicit Node(datacompile::Input& in) : keys(in) {
        in.relocate(parent);
        in.record(this);
    }

    virtual float weightAt(size_t key) const { return weight * keys[key]; }

    Node* parent;
    cstl::ArrayRuntime<float> keys;
    float position[3];
    float weight;
};

} // namespace bench

DATACOMPILE_REGISTER(bench::Node);

namespace {

constexpr size_t objectCount = 100'000;
constexpr size_t keysPerObject = 4;

builder::Image const& image() {
    static builder::Image const instance = [] {
        builder::Image described;
        auto const nodes = described.addArray<bench::Node>(objectCount);
        auto const keys = described.addArray<float>(objectCount * keysPerObject);
        for (size_t index = 0; index < objectCount; ++index) {
            // Halving the index gives a tree in which nodes 6 and 7 both link to node 3, while
            // node 0 links to itself.
            described.link(nodes[index].parent, nodes[index / 2]);
            // Each node gets its own run of four keys: node 2 has keys 8 to 11.
            described.linkArray(nodes[index].keys, keys.subspan(index * keysPerObject, keysPerObject));
        }
        return described;
    }();
    return instance;
}

void readWhole(std::string const& path, support::AlignedImage const& memory) {
    std::FILE* const file = std::fopen(path.c_str(), "rb");
    benchmark::DoNotOptimize(std::fread(memory.data(), 1, memory.size(), file));
    std::fclose(file);
}

/// With an argument of 0 the bytes are only read.
void readAndLoadImage(benchmark::State& state) {
    support::TempFolder const folder;
    builder::Bytes const bytes = image().write().bytes;
    std::string const path = folder.write("image", bytes);
    support::AlignedImage const memory(bytes);
    support::AllocationCounter const allocations;
    for ([[maybe_unused]] auto iteration : state) {
        // Reading again in each turn gives the loader the stored bytes, not what an earlier load
        // left in the buffer.
        readWhole(path, memory);
        // The loader is a temporary, so its destruction falls within the timed loop too.
        if (state.range(0) != 0 && !datacompile::Loader(memory.data(), memory.size()).isLoaded()) {
            state.SkipWithError("the image was refused");
        }
    }
    size_t const count = allocations.count();
    // The flag divides by the iterations: 300 allocations in 100 turns are shown as 3.
    state.counters["allocations"] = {static_cast<double>(count), benchmark::Counter::kAvgIterations};
}

/// The whole road: open, read on the driver's thread, build, unload.
void loadThroughDataManager(benchmark::State& state) {
    support::DataFolder const data;
    data.writeImage("/nodes", image());
    for ([[maybe_unused]] auto iteration : state) {
        if (datamng::loadFile<bench::Node>("/nodes").isNull()) {
            state.SkipWithError("the file was refused");
        }
    }
}

BENCHMARK(readAndLoadImage)->ArgName("load")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(loadThroughDataManager)->Unit(benchmark::kMicrosecond)->UseRealTime();

} // namespace
