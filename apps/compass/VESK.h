#pragma once

#include "apps/compass/PlatformNames.h"
#include "platform/system/PowerManager.h"

namespace compass {

/// The application: reads the settings and the theme, shows the compass and keeps the screen on.
class VESK final : public UiApp, public Tizen::System::IScreenEventListener {
public:
    static UiApp* CreateInstance();
    /// At the end, and when the settings close, so that they survive a kill.
    static void SaveSettings();

    bool OnAppInitializing(AppRegistry& registry) override;
    bool OnAppTerminating(AppRegistry& registry, bool forcedTermination) override;
    void OnForeground() override;
    void OnScreenOn() override;
    void OnScreenOff() override {}
};

} // namespace compass
