#pragma once

#include "platform/app/App.h"
#include "platform/base/Timer.h"

namespace crt::ext::main::detail {

class LoopHandler;

/// The platform application: it owns the frame, the platform glue and the frame timer, and passes the
/// platform's notices on to the loop.
class Application final : public Tizen::App::UiApp, private Tizen::Base::Runtime::ITimerEventListener {
public:
    explicit Application(LoopHandler& loop);
    ~Application() override;

private:
    bool OnAppInitializing(Tizen::App::AppRegistry&) override;
    bool OnAppTerminating(Tizen::App::AppRegistry&, bool forcedTermination) override;
    void OnForeground() override;
    void OnBackground() override;
    void OnLowMemory() override;
    void OnBatteryLevelChanged(int level) override;
    void OnTimerExpired(Tizen::Base::Runtime::Timer&) override;

    int _shortestFrameMilliseconds() const;

    LoopHandler& _loop;
    Tizen::Base::Runtime::Timer _frameTimer;
};

} // namespace crt::ext::main::detail
