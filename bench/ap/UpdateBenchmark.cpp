#include "luax/Function.h"
#include "tests/support/arena/Arena.h"
#include "tests/support/memory/AllocationCounter.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int pointCount = 200;
constexpr uint32_t fingerCount = 32;
constexpr float frameSeconds = 1.0f / 60;

/// In pixels. Each finger rests on a point of its own.
math::Vector2 placeOf(int index) {
    return {25 + 50 * static_cast<float>(index % 20), 25 + 50 * static_cast<float>(index / 20)};
}

/// Wobbling points with movies and trails, half of them with spheres and half to be cut.
void populate(support::Arena const& arena) {
    arena.lua.setGlobal("red", gfx::Color{1, 0, 0, 1});
    arena.lua.run(R"(
        tune{pointScale = 0.2, fingerRadiusAttack = 40, fingerRadiusError = 20}
        function listener:onCaught(point, touchId) end
        listener2.onCaught = listener.onCaught
        function add(index, x, y)
            local point = spawn(x, y, {list = index % 2 + 1, physics = ap.PP_SLIGHTLY_MOVING, drawing = ap.PD_FLASH,
                                       touch = index % 4 < 2 and ap.PTT_SPHERE or ap.PTT_CUTTING_ERROR, event = "onCaught"})
            points:setPointTrail(point, ap.APT_RECT, "Textures/white.tex", 0.1, red)
        end)");
    luax::Function const add = arena.lua.evaluate("add").toFunction();
    for (int index = 0; index < pointCount; ++index) {
        add.call(index, placeOf(index).x, placeOf(index).y);
    }
    for (uint32_t id = 0; id < fingerCount; ++id) {
        arena.touch(support::Arena::Finger::Begin, id, placeOf(static_cast<int>(6 * id)));
    }
}

/// The manager's update alone. The drawing in between, which drops old joints, is not timed.
void ActionPointUpdate(benchmark::State& state) {
    constexpr int framesBetweenDrawings = 4;
    support::Arena const arena;
    populate(arena);
    arena.step(frameSeconds, 30);
    {
        support::AllocationCounter const allocations;
        arena.manager->update(frameSeconds);
        auto const allocationCount = static_cast<double>(allocations.count());
        state.counters["allocations"] = allocationCount;
    }
    int frame = 0;
    for (auto _ : state) {
        arena.manager->update(frameSeconds);
        if (++frame % framesBetweenDrawings == 0) {
            state.PauseTiming();
            arena.draw();
            arena.lua.run("collectgarbage()");
            state.ResumeTiming();
        }
    }
}

/// The least that the touch pass can cost: the distance of every finger from every point.
void ActionPointUpdateBaseline(benchmark::State& state) {
    std::vector<math::Vector2> places;
    for (int index = 0; index < pointCount; ++index) {
        places.push_back(placeOf(index));
    }
    for (auto _ : state) {
        int hits = 0;
        for (uint32_t finger = 0; finger < fingerCount; ++finger) {
            for (math::Vector2 const& place : places) {
                hits += math::distance(place, places[6 * finger]) <= 20;
            }
        }
        benchmark::DoNotOptimize(hits);
    }
}

BENCHMARK(ActionPointUpdate)->Unit(benchmark::kMicrosecond)->Iterations(400);
BENCHMARK(ActionPointUpdateBaseline)->Unit(benchmark::kMicrosecond);

} // namespace
