#pragma once

#include "shell/Graphics.h"
#include "shell/Main.h"
#include "thread/Runnable.h"
#include "thread/Stopwatch.h"

#include <atomic>
#include <optional>

namespace crt::ext::main::detail {

inline constexpr char const* logChannel = "crt.ext.main";

/// The life of the program inside the platform application: its callbacks, the graphics device, the frames
/// and the render thread. The UI thread drives it.
class LoopHandler final : private thread::Runnable {
public:
    struct Callbacks {
        InitCallback init = nullptr;
        TermCallback term = nullptr;
        UpdateCallback update = nullptr;
        /// The render thread reads it.
        std::atomic<RenderCallback> render = nullptr;
        DisplayCallback display = nullptr;
    };

    Callbacks callbacks;

    /// Brings the graphics up and calls init, or else requests termination.
    void start(DisplayDescription display);
    void stop();

    void enterForeground();
    void enterBackground();
    void runFrame();

    void setMinimumFramePeriod(float seconds) { _minimumFramePeriod = seconds; }
    void restartFrameClock() { _frameClockRestarts = true; }
    void setAsyncRendering(bool enabled);
    bool hasRenderThread() const { return _renderThread.has_value(); }
    bool isRenderThreadStopping() const { return _renderThreadStopping; }

    void requestTermination(int reason);
    void resetTermination();
    int terminationReason() const { return _terminationReason; }

private:
    /// The render thread's loop.
    void run() override;

    float _waitForFrame();
    void _renderAndPresent();
    /// Starts or stops the render thread so that it runs just when it should.
    void _updateRenderThread();
    void _startRenderThread();
    void _stopRenderThread();

    Graphics _graphics;
    bool _initCalled = false;
    bool _inForeground = false;

    timer::Stopwatch _frameClock;
    bool _frameClockRestarts = false;
    float _minimumFramePeriod = 0;

    bool _asyncRenderingWanted = false;
    std::optional<thread::RunnableRunner> _renderThread;
    std::atomic<bool> _renderThreadStopping = false;

    std::atomic<bool> _terminating = false;
    std::atomic<int> _terminationReason = 0;
};

} // namespace crt::ext::main::detail
