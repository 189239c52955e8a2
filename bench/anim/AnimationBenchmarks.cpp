/*
 * Measures what animating many meshes costs per frame. blendedMesh builds a mesh image in memory;
 * measure loads it, clones it and times a given update on every clone; the benchmarks at the end
 * supply that update. Cloning and destroying lie outside the timed loop.
 */
#include "anim/FiredEvents.h"
#include "datacompile/Loader.h"
#include "gfx/SceneNode.h"
#include "tests/support/data/AlignedImage.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tools/builder/anim/AnimationBuilder.h"
#include "tools/builder/gfx/MeshBuilder.h"

#include <benchmark/benchmark.h>

// A frame of 100 copies of a mesh whose network blends two clips, beside only recomputing their world
// matrices. Every bone turns and moves in both clips. An item is one bone.
namespace {

constexpr int meshCount = 100;

builder::ImageBytes blendedMesh(int64_t boneCount, bool isQuantized) {
    builder::Image image;
    builder::MeshBuilder mesh(image, "chain");
    builder::AnimationBuilder animation(image);
    builder::ClipDescription walk{
        .duration = 2, .events = {{"foot", {{0.5f, 0.6f}}}}, .isQuantized = isQuantized};
    builder::ClipDescription run{.duration = 1, .isQuantized = isQuantized};
    // Each bone hangs from the one before, so a bone's world matrix depends on all those above it
    // in the chain.
    gfx::SceneNode* node = &mesh.root();
    for (int bone = 0; bone < boneCount; ++bone) {
        std::string const name = std::to_string(bone);
        node = &mesh.addNode(name, *node, math::translationMatrix(math::vUnitY));
        animation.addBone(name, *node);
        walk.bones[name] = run.bones[name] = [bone](float seconds) {
            // The swing repeats every second, so clips of 2 and of 1 second both loop without a
            // jump. The bone's number shifts the phase, so the bones differ.
            float const swing = std::sin(seconds * 2 * math::pi + static_cast<float>(bone));
            return builder::BoneMotion{{swing, 0, 0}, builder::turn({1, 2, 3}, 40 * swing)};
        };
    }
    auto& blend = animation.blend(animation.loop(animation.addClip("walk", walk)),
                                  animation.loop(animation.addClip("run", run)), 0.4f);
    animation.finish(blend, mesh.finish());
    return image.write();
}

void measure(benchmark::State& state, bool isQuantized, auto updateMesh) {
    builder::ImageBytes const written = blendedMesh(state.range(0), isQuantized);
    support::AlignedImage const bytes(written.bytes);
    datacompile::Loader const loader(bytes.data(), bytes.size());
    mesh::Mesh* meshes[meshCount];
    for (mesh::Mesh*& mesh : meshes) {
        mesh = datainstance::clone(loader.getObject<mesh::Mesh>(written.rootOffset));
    }

    // Starts after the cloning, so that the clones' own allocations are not counted.
    support::AllocationCounter const allocations;
    for ([[maybe_unused]] auto iteration : state) {
        for (mesh::Mesh* const mesh : meshes) {
            updateMesh(*mesh);
        }
    }
    size_t const count = allocations.count();
    // A total over all iterations, not a figure for each.
    state.counters["allocations"] = static_cast<double>(count);
    // With 50 bones, one iteration is 100 * 50 = 5000 items.
    state.SetItemsProcessed(state.iterations() * meshCount * state.range(0));

    // The clones go before the image they were made from is unloaded.
    for (mesh::Mesh*& mesh : meshes) {
        datainstance::destroy(mesh);
    }
    datacompile::Unloader(bytes.data(), bytes.size());
}

void animationBaselineWorldMatrices(benchmark::State& state) {
    measure(state, false, [](mesh::Mesh& mesh) { mesh.root->forceUpdateWorldMatrix(); });
}

void animationFrame(benchmark::State& state, bool isQuantized) {
    // Shared by all the meshes, and made before measure begins to count, so that creating them
    // adds nothing to the counter.
    anim::FiredEvents events(64);
    std::vector<std::byte> scratch(131072);
    measure(state, isQuantized, [&](mesh::Mesh& mesh) {
        mesh.network->advance(0.0167f);
        mesh.updatePose(events, scratch);
    });
}

} // namespace

BENCHMARK(animationBaselineWorldMatrices)->Arg(50)->Unit(benchmark::kMicrosecond);
// Both variants run with 50 bones and compare directly there; the quantized one also runs from 25
// to 200, to show how the cost grows.
BENCHMARK_CAPTURE(animationFrame, plain, false)->Arg(50)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(animationFrame, quantized, true)
    ->Arg(25)
    ->Arg(50)
    ->Arg(100)
    ->Arg(200)
    ->Unit(benchmark::kMicrosecond);
