/*
 * Measures how much processor time a running compass app uses over three seconds, with the phone
 * still or turning and with or without forced redraws. The app is set up and made visible once;
 * the session then runs it while a callback derives the tilt from the elapsed time, and the
 * processor clock is read before and after. Teardown keeps an order: the session closes while the
 * app still exists, and the theme is unloaded after the app is gone.
 */
#include "apps/compass/Theme.h"
#include "apps/compass/VESK.h"
#include "platform/base/Timer.h"
#include "platform/controls/Frame.h"
#include "platform/host/InputEvent.h"
#include "platform/host/Session.h"
#include "tests/support/program/Program.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>

namespace {

using namespace compass;

/// Repaints with every tick, whether or not the picture has changed.
class Repainter final : Runtime::ITimerEventListener {
public:
    Repainter() {
        _timer.Construct(*this);
        // Calling the handler by hand asks for the first redraw and starts the timer; the handler
        // then restarts it at each expiry.
        OnTimerExpired(_timer);
    }

private:
    void OnTimerExpired(Runtime::Timer&) override {
        constexpr int tickMilliseconds = 20;
        UiApp::GetInstance()->GetAppFrame()->RequestRedraw();
        _timer.Start(tickMilliseconds);
    }

    Runtime::Timer _timer;
};

/// The share of one core that the compass costs while the phone turns at that speed.
void CompassCpuUse(benchmark::State& state, double degreesPerSecond, bool alwaysRepaints) {
    support::Program const installation("vesk");
    setenv("OSP_APP_ROOT", installation.root().path().c_str(), true);
    platform::Session& session = platform::Session::instance();
    platform::Surroundings& surroundings = platform::Surroundings::instance() = {};
    surroundings.hasSensors = true;
    {
        VESK vesk;
        vesk.OnAppInitializing(*vesk.GetAppRegistry());
        session.deliver(platform::event::Visibility{true});
        auto const repainter = alwaysRepaints ? std::make_unique<Repainter>() : nullptr;

        auto const begin = platform::Clock::now();
        auto const turn = [&] {
            std::chrono::duration<double> const elapsed = platform::Clock::now() - begin;
            // The angle wraps at 360: at 18 degrees per second, 21 seconds give 378, which is
            // stored as 18.
            surroundings.tilt = {static_cast<float>(std::fmod(elapsed.count() * degreesPerSecond, 360)), 0,
                                 0};
            return false;
        };
        // One second runs unmeasured, so that startup work stays out of the figure.
        session.runUntil(turn, std::chrono::seconds(1));
        for (auto _ : state) {
            constexpr std::chrono::seconds duration(3);
            std::clock_t const start = std::clock();
            session.runUntil(turn, duration);
            double const cpuSeconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
            // With 0.15 processor seconds over 3 seconds, this gives 5.
            state.counters["percent_of_a_core"] = 100 * cpuSeconds / duration.count();
        }
        session.close();
    }
    Theme::UnloadTheme();
    unsetenv("OSP_APP_ROOT");
}

BENCHMARK_CAPTURE(CompassCpuUse, Still, 0, false)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CompassCpuUse, StillRepainting, 0, true)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CompassCpuUse, Turning, 18, false)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CompassCpuUse, TurningRepainting, 18, true)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
