#pragma once

#include "apps/ocarina/PlatformNames.h"
#include "platform/app/App.h"
#include "platform/system/PowerManager.h"

namespace ocarina {

class SorvintaFrame;

/// The application: makes the frame, and passes the life cycle on to it.
class SorvintaApp final : public Tizen::App::UiApp, public Tizen::System::IScreenEventListener {
public:
    static Tizen::App::UiApp* CreateInstance();

    bool OnAppInitialized() override;
    void OnForeground() override;
    void OnBackground() override;
    void OnScreenOn() override;
    void OnScreenOff() override;

private:
    SorvintaFrame* _frame = nullptr;
};

} // namespace ocarina
