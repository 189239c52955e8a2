#pragma once

#include "apps/ocarina/PlatformNames.h"

namespace ocarina {

/// A platform control that redraws by the clock: changes only mark it, and the next tick repaints it once.
template <typename ControlClass>
class TimedRedraw : public ControlClass, public ITimerEventListener {
public:
    static constexpr int defaultPeriod = 30;

    result OnInitializing() override {
        _timer.Construct(*this);
        _period = 0;
        _needsRedraw = false;
        return Result::Success;
    }

    /// Fetches the canvas the first time, and keeps it.
    result OnDraw() override {
        if (!_canvas) {
            _canvas = this->GetCanvasN();
        }
        return Result::Success;
    }

    /// Ignores the timers of derived classes, which call it after handling theirs.
    void OnTimerExpired(Timer& timer) override {
        if (!IsRedrawTimer(timer)) {
            return;
        }
        if (_needsRedraw) {
            _needsRedraw = false;
            this->RequestRedraw(true);
        }
        RestartTimer();
    }

    void StartTimer(int periodMilliseconds = defaultPeriod) {
        _period = periodMilliseconds;
        RestartTimer();
    }

    void RestartTimer() { _timer.Start(_period); }
    void MarkForRedraw() { _needsRedraw = true; }

protected:
    bool IsRedrawTimer(Timer const& timer) const { return &timer == &_timer; }
    /// Null before the first draw.
    Canvas* GetCanvas() const { return _canvas.get(); }

private:
    std::unique_ptr<Canvas> _canvas;
    Timer _timer;
    bool _needsRedraw = false;
    int _period = 0;
};

} // namespace ocarina
