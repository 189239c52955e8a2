/*
 * Measures the time, allocations and handler calls of input frames with 32 fingers down, against
 * the same updates with none. The fingers are pressed before counting starts; each frame then
 * moves them and updates the touch screen, the proxy and the game input, in that order. One
 * handler is registered both for the movie's button and for the cursor, so its count covers both
 * routes.
 */
#include "game/input/GameInput.h"
#include "game/ui/InputHandler.h"
#include "game/ui/InputProxy.h"
#include "tests/support/input/TouchScreen.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/movies/MovieStage.h"

#include <benchmark/benchmark.h>

namespace {

struct CountingHandler : ui::InputHandler {
    void processInput(int, int, float, float) override { ++calls; }

    int calls = 0;
};

/// The input's part of a frame in which fingers drag over a movie's button, with the trails off.
void inputFrame(benchmark::State& state, uint32_t fingerCount) {
    support::MovieStage stage(200, 100);
    builder::MovieBuilder menu("menu", 200, 100);
    menu.root().place(menu.rectangle({0, 0, 200, 100}, {.name = "button"}));
    auto const movie = stage.show(menu);
    stage.draw();

    support::TouchScreen fingers;
    ui::InputProxy proxy;
    input::GameInput game;
    CountingHandler handler;
    handler.getAdaptor().addFlashInstanceCharacterHandler(movie->getFlashInstance(), "button");
    proxy.addHandler(handler);
    proxy.addCursorHandler(handler);
    for (uint32_t id = 0; id < fingerCount; ++id) {
        fingers.press(id, 0.5f, 0.5f);
    }

    support::AllocationCounter allocations;
    float x = 0.25f;
    for (auto _ : state) {
        // Alternates between 0.75 and 0.25, so no finger rests at its old position in a frame.
        x = 1 - x;
        for (uint32_t id = 0; id < fingerCount; ++id) {
            fingers.move(id, x, 0.5f);
        }
        fingers.update();
        proxy.update(0.016f);
        game.update(0.016f);
    }
    // Read before the counters are filled, as storing them may allocate.
    auto const allocationCount = static_cast<double>(allocations.count());
    state.counters["allocations"] = allocationCount;
    state.counters["calls"] = benchmark::Counter(handler.calls, benchmark::Counter::kAvgIterations);
}

} // namespace

BENCHMARK_CAPTURE(inputFrame, thirtyTwoTouches, 32);
BENCHMARK_CAPTURE(inputFrame, baselineNoTouch, 0);
