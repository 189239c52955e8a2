/*
 * Times the stages of a particle frame and, apart from them, the copying, vertex expansion and
 * sorting that they are compared with. Fountains sets up headless graphics and a particle manager
 * and runs the simulation until births and deaths balance. The frame benchmarks pass their work to
 * measure, which runs it on such a scene and reports its own clock readings. The other benchmarks
 * work on plain vectors and need no graphics.
 */
#include "cam/Camera.h"
#include "gfx/BuiltinShaders.h"
#include "gfx/System.h"
#include "gfx/rhw/Device.h"
#include "gfx/tex/CommonTexture.h"
#include "math/RandGen.h"
#include "part/DepthSort.h"
#include "part/ParticlesManager.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tools/builder/Image.h"
#include "tools/builder/part/EmitterLibrary.h"

#include <benchmark/benchmark.h>

#include <bit>
#include <chrono>
#include <cstdlib>

// A full buffer of 16,384 particles in 16 systems, all of them visible. They live for two to three seconds,
// so about a hundred are born in every frame. Presenting the frame is left out of the times.
namespace {

using namespace part;

constexpr uint32_t particleCount = 16384;
constexpr uint32_t systemCount = 16;
constexpr float frameSeconds = 1.0f / 60;

struct Graphics {
    Graphics() {
        // The variables are set before init, so that they are in place when the graphics system
        // starts.
        setenv("OSP_HEADLESS", "1", 1);
        setenv("OSP_UNPACED", "1", 1);
        if (!gfx::System::init({.width = 320, .height = 180})) {
            std::abort();
        }
        gfx::registerBuiltinShaders();
    }

    ~Graphics() { gfx::System::term(); }
};

struct Fountains {
    Fountains() {
        builder::EmitterDescription emitter("", "");
        emitter.intensity = 500;
        emitter.timeLife = 2;
        emitter.timeLifeDisp = 1;
        emitter.spread = -2;
        emitter.speed = emitter.speedDisp = emitter.gravity = 2;
        emitter.twistSpeed = 90;
        emitter.width = emitter.height = 0.1f;
        emitter.alpha = emitter.scale = {{0, 1}, {1, 0.5f}};
        // The parameters live in the image, which is declared before the manager and therefore
        // outlives the systems that were created from them.
        auto& params = image.add<AnimDirectionalParams>();
        builder::fillParams(image, params, emitter);
        params.texture.setPointer(gfx::tex::CommonTexture::instance()->getWhiteTexture());
        // This points into the object itself, so a Fountains has to stay where it was constructed.
        params.frames = &frame;
        params.frameCount = 1;

        camera.lookAt({0, 0, 30}, math::vZero, math::vUnitY);
        for (uint32_t i = 0; i < systemCount; ++i) {
            // Each system gets an equal share of the buffer: 16384 / 16 = 1024 particles.
            manager.createSystem(particleCount / systemCount, params, nullptr, nullptr, everyMaskBit);
        }
        // Eight seconds are about 480 frames and well over the longest life of three seconds, so
        // the particles of the start have been replaced and their ages are mixed when measuring
        // begins.
        for (float seconds = 0; seconds < 8; seconds += frameSeconds) {
            gfx::rhw::Device::instance()->present();
            update();
        }
    }

    void update() {
        manager.beginFrame();
        manager.update(frameSeconds, everyMaskBit);
    }

    // The order of the members matters: graphics comes first, so it is up before the others are
    // constructed and is shut down after they are gone.
    Graphics graphics;
    builder::Image image;
    AnimDirectionalParticleFrame const frame{0, 0, 1, 1, 0, 0, 0, 0};
    cam::Camera camera;
    ParticlesManager manager{systemCount, particleCount};
};

// Runs the work once to warm up, once to count allocations and draw calls, and then for the
// timing. The clock starts after present, so benchmarks that use this need UseManualTime for the
// times given to SetIterationTime to be taken.
template <class Work>
void measure(benchmark::State& state, Work work) {
    Fountains scene;
    auto const frame = [&] {
        gfx::rhw::Device::instance()->present();
        auto const start = std::chrono::steady_clock::now();
        work(scene);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    // The first frame compiles the shader.
    frame();
    {
        // The draw call count is a running total, so the frame's share is the difference between
        // two readings.
        uint32_t const callsBefore = gfx::ios::oes20::drawCallCount();
        support::AllocationCounter allocations;
        frame();
        auto const allocationCount = static_cast<double>(allocations.count());
        state.counters["allocations"] = allocationCount;
        state.counters["drawCalls"] = gfx::ios::oes20::drawCallCount() - callsBefore;
    }
    for (auto _ : state) {
        state.SetIterationTime(frame());
    }
    state.counters["particles"] = scene.manager.collectQuads(scene.camera, everyMaskBit);
}

/// The least that an update has to do: move every record to the other block.
void particlesCopyBaseline(benchmark::State& state) {
    // Both blocks have their full size from the start, so the assignment below reuses storage and
    // the loop measures copying without allocation.
    std::vector<ParticleState> from(particleCount), to(particleCount);
    for (auto _ : state) {
        to = from;
        benchmark::DoNotOptimize(to.data());
        // The blocks change roles, so the next copy reads what this one has written.
        std::swap(from, to);
    }
}

void particlesUpdate(benchmark::State& state) {
    measure(state, [](Fountains& scene) { scene.update(); });
}

void particlesUpdateQuadsAndSort(benchmark::State& state) {
    measure(state, [](Fountains& scene) {
        scene.update();
        scene.manager.collectQuads(scene.camera, everyMaskBit);
    });
}

/// Also the vertices, their upload, and what the GL driver does within the draw call.
void particlesWholeFrame(benchmark::State& state) {
    measure(state, [](Fountains& scene) {
        scene.update();
        scene.manager.render(scene.camera, everyMaskBit);
    });
}

void particlesVertices(benchmark::State& state) {
    std::vector<ParticleQuad> const quads(particleCount,
                                          {1, 2, 0.5f, 0.1f, 1, 1, 0, 0, 1, 1, 0.5f, 0.5f, 100, 0});
    // Allocated once outside the loop, so only the expansion into it is timed.
    std::vector<ios::ParticleVertex> vertices(particleCount * ios::ParticleVertex::perQuad);
    for (auto _ : state) {
        ios::expandQuads(quads, math::m44Identity, vertices.data());
        benchmark::DoNotOptimize(vertices.data());
    }
}

template <class Sort>
void measureSort(benchmark::State& state, Sort sort) {
    math::RandGen random;
    std::vector<ParticleSortKey> unsorted, keys;
    for (uint32_t i = 0; i < particleCount; ++i) {
        // The bits of positive floats sort as unsigned integers in the same order as the floats:
        // 20 is 0x41A00000 and 40 is 0x42200000. A depth that could be negative would break this.
        unsorted.push_back({i, std::bit_cast<uint32_t>(random.getFloatInRange(20, 40))});
    }
    for (auto _ : state) {
        // The sort works in place, so each round needs the unsorted keys again. This copy is part
        // of the time for both sorts alike.
        keys = unsorted;
        sort(keys);
        benchmark::DoNotOptimize(keys.data());
    }
}

void particlesSort(benchmark::State& state) {
    // As long as the keys and shared by all rounds, so the sort's working space costs no
    // allocation within the loop.
    std::vector<ParticleSortKey> scratch(particleCount);
    measureSort(state, [&](auto& keys) { sortFarToNear(keys, scratch.data()); });
}

void particlesSortBaseline(benchmark::State& state) {
    measureSort(state, [](auto& keys) {
        // The greater depth comes first, and keys of equal depth keep their order.
        std::ranges::stable_sort(keys, std::greater(), &ParticleSortKey::depthBits);
    });
}

BENCHMARK(particlesCopyBaseline)->Unit(benchmark::kMicrosecond);
BENCHMARK(particlesUpdate)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(particlesUpdateQuadsAndSort)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(particlesWholeFrame)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(particlesVertices)->Unit(benchmark::kMicrosecond);
BENCHMARK(particlesSort)->Unit(benchmark::kMicrosecond);
BENCHMARK(particlesSortBaseline)->Unit(benchmark::kMicrosecond);

} // namespace
