/*
 * Measures the processor time that a running app spends on a form whose timer keeps ticking, with
 * and without a redraw on each tick. FormCpuUse creates a temporary app folder, starts an app with
 * one frame and one TickingForm, and lets the session run for a fixed time. The result is the
 * percent_of_a_core counter and not the benchmark's own time, which is simply the length of the
 * run.
 */
#include "platform/app/App.h"
#include "platform/base/Timer.h"
#include "platform/controls/Button.h"
#include "platform/controls/Frame.h"
#include "platform/host/InputEvent.h"
#include "platform/host/Session.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>

namespace {

using namespace Tizen;
using namespace Tizen::Ui::Controls;

/// A form with a timer that ticks as the apps' redraw timers do.
class TickingForm final : public Form, Base::Runtime::ITimerEventListener {
public:
    explicit TickingForm(bool redraws) : _redraws(redraws) {
        Construct(FormStyle::Header);
        AddControl(std::make_unique<Button>())->Construct({100, 100, 300, 100}, "Button");
        _timer.Construct(*this);
        // The first call is made by hand to start the chain, as each tick arms the next: one every
        // 30 ms, or about 33 a second.
        OnTimerExpired(_timer);
    }

private:
    void OnTimerExpired(Base::Runtime::Timer&) override {
        constexpr int tickMilliseconds = 30;
        _timer.Start(tickMilliseconds);
        if (_redraws) {
            RequestRedraw();
        }
    }

    bool _redraws;
    Base::Runtime::Timer _timer;
};

/// The share of one core that a form costs, idle and, as the baseline, repainting with every tick.
void FormCpuUse(benchmark::State& state, bool redraws) {
    std::string root = std::filesystem::temp_directory_path() / "form-benchmark-XXXXXX";
    // mkdtemp replaces the X's in root itself, so root names the real folder when it is removed at
    // the end.
    setenv("OSP_APP_ROOT", mkdtemp(root.data()), true);
    {
        // The inner block destroys the app before its folder is deleted.
        App::UiApp app;
        Frame* const frame = app.AddFrame(std::make_unique<Frame>());
        frame->Construct();
        frame->SetCurrentForm(*frame->AddControl(std::make_unique<TickingForm>(redraws)));

        platform::Session& session = platform::Session::instance();
        auto const never = [] { return false; };
        session.deliver(platform::event::Visibility{true});
        // Gives the work of starting up and the first painting time to pass before the
        // measurement.
        session.runUntil(never, std::chrono::milliseconds(100));
        for (auto _ : state) {
            constexpr std::chrono::seconds duration(3);
            std::clock_t const start = std::clock();
            session.runUntil(never, duration);
            // std::clock adds up the processor time of all the process's threads. 0.03 s of it
            // within 3 s gives 1 percent, and several busy threads can exceed 100.
            double const cpuSeconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
            state.counters["percent_of_a_core"] = 100 * cpuSeconds / duration.count();
        }
        session.close();
    }
    unsetenv("OSP_APP_ROOT");
    std::filesystem::remove_all(root);
}

BENCHMARK_CAPTURE(FormCpuUse, Idle, false)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FormCpuUse, Repainting, true)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
