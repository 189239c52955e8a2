#pragma once

#include "apps/compass/PlatformNames.h"
#include "platform/system/PowerManager.h"

namespace compass {

/// The application: reads the settings and the theme, shows the compass, keeps the screen on, and hands the
/// settings back to the registry at the end.
class VESK final : public UiApp, public Tizen::System::IScreenEventListener {
public:
    static UiApp* CreateInstance();

    bool OnAppInitializing(AppRegistry& registry) override;
    bool OnAppTerminating(AppRegistry& registry, bool forcedTermination) override;
    void OnForeground() override;
    void OnScreenOn() override;
    void OnScreenOff() override {}
};

} // namespace compass
