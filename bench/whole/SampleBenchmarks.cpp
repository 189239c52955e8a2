// The real program at 1280x720: the sample's duel beside a game whose script shows nothing. The time is the
// processor's for one frame, in all threads.

#include "rend/FastHUDRenderer.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/gl/GlScreen.h"
#include "thread/Thread.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <sys/resource.h>

namespace {

using Milliseconds = std::chrono::duration<double, std::milli>;

/// The sound engine warms up in a hundred short sleeps, each of which lasts a little longer than asked.
Milliseconds timeWarmUpSleeps() {
    auto const start = std::chrono::steady_clock::now();
    for (int pass = 0; pass < 100; ++pass) {
        thread::sleep(10);
    }
    return std::chrono::steady_clock::now() - start;
}

/// Without `draws`, Mesa checks every call and then drops it, which leaves little but the engine's own share.
void SampleFrame(benchmark::State& state, std::string const& scene, bool draws) {
    for (auto _ : state) {
        support::GameRun game;
        game.writeData("scripts/Measure.lua", support::readSourceFile("bench/whole/Measure.lua"));
        game.setVariable("OSP_SCREEN", "1280x720");
        game.setVariable("OSP_AUDIO_OUT", std::nullopt);
        game.setVariable("GALLIUM_NOOP", draws ? "0" : "1");
        if (!draws) {
            // With its own thread, the driver that drops calls crashes on buffer updates.
            game.setVariable("GALLIUM_THREAD", "0");
        }

        Milliseconds const warmUp = timeWarmUpSleeps();
        auto const start = std::chrono::steady_clock::now();
        support::Process& process = game.start("", {"-lua.startup=Measure.lua", "-lua.testmenu=" + scene});
        bool const hasStarted = game.waitForOutput("FIRST FRAME");
        Milliseconds const startUp = std::chrono::steady_clock::now() - start;
        if (!hasStarted || process.wait() != 0) {
            state.SkipWithError("the game has failed");
            break;
        }

        std::string const output = game.output();
        double frameSeconds = 0;
        double peakKilobytes = 0;
        std::sscanf(&output.at(output.find("MEASURED")), "%*s %lf %lf", &frameSeconds, &peakKilobytes);
        state.SetIterationTime(frameSeconds);
        state.counters["first_frame_ms"] = (startUp - warmUp).count();
        state.counters["warm_up_ms"] = warmUp.count();
        state.counters["peak_MB"] = peakKilobytes / 1024;
    }
}

/// The peak is the whole process's, so it only counts when no larger benchmark has run in it. Software GL
/// loads its shader compiler only once something is drawn.
void SampleFrame_GlWindow(benchmark::State& state, bool drawsTriangle) {
    constexpr rend::FastHUDRenderer::Vertex triangle[] = {{0, 0, 0, 0}, {1, 0, 0, 0}, {0, 1, 0, 0}};
    support::GlScreen const screen(1280, 720);
    crt::ComponentUse<rend::FastHUDRenderer> const hud;
    for (auto _ : state) {
        if (drawsTriangle) {
            hud->drawTriangles(triangle, std::size(triangle), gfx::opaqueBlack, nullptr, 0);
            hud->flush();
        }
        screen.nextFrame();
    }
    rusage usage = {};
    getrusage(RUSAGE_SELF, &usage);
    state.counters["peak_MB"] = usage.ru_maxrss / 1024.0;
}
BENCHMARK_CAPTURE(SampleFrame_GlWindow, Bare, false)->Iterations(100)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(SampleFrame_GlWindow, OneTriangle, true)->Iterations(100)->Unit(benchmark::kMicrosecond);

void once(benchmark::internal::Benchmark* benchmark) {
    benchmark->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);
}

BENCHMARK_CAPTURE(SampleFrame, EmptyUndrawn, "empty", false)->Apply(once);
BENCHMARK_CAPTURE(SampleFrame, DuelUndrawn, "duel", false)->Apply(once);
BENCHMARK_CAPTURE(SampleFrame, Empty, "empty", true)->Apply(once);
BENCHMARK_CAPTURE(SampleFrame, Duel, "duel", true)->Apply(once);

} // namespace
