/*
 * Runs the compass application from start to end. Start-up builds the frame, takes the selected
 * theme and the switches from the registry, loads the theme and then shows the compass form. The
 * settings live in static members of Compass meanwhile, and SaveSettings writes them back.
 */
#include "apps/compass/VESK.h"

#include "apps/compass/CompassForm.h"
#include "apps/compass/Form_settings.h"
#include "apps/compass/Theme.h"
#include "apps/compass/Tools.h"
#include "platform/controls/Frame.h"

namespace compass {
namespace {

using Tizen::System::PowerManager;

constexpr char const* themeKey = "Theme";
constexpr char const* defaultTheme = "Vesk";

// Pairs each registry key with the live flag it controls, so that loading and saving walk the same
// table and cannot drift apart.
constexpr std::pair<char const*, bool*> switches[] = {
    {"Interpolation", &Compass::UseInterpolation},
    {"Normalization", &Compass::UseNormalization},
    {"PanningDetection", &Compass::UsePanningDetection},
};

void keepScreenOn() {
    PowerManager::KeepScreenOnState(true, false);
}

} // namespace

UiApp* VESK::CreateInstance() {
    return new VESK;
}

bool VESK::OnAppInitializing(AppRegistry& registry) {
    auto newFrame = std::make_unique<Frame>();
    newFrame->Construct();
    newFrame->SetName("MainFrame");
    Frame& frame = *AddFrame(std::move(newFrame));

    PowerManager::SetScreenEventListener(*this);
    keepScreenOn();

    // Must come before the first Tools call below, which reads through this pointer.
    Tools::_pAppRegistry = &registry;
    Compass::pSelectedTheme = std::make_unique<String>(Tools::GetString(themeKey, defaultTheme));
    // A switch that was never stored starts as on.
    for (auto const& [key, isOn] : switches) {
        *isOn = Tools::GetBool(key, 1);
    }
    // The form reads the theme while it initialises.
    Theme::LoadTheme(*Compass::pSelectedTheme);

    auto newForm = std::make_unique<CompassForm>();
    newForm->Initialize();
    CompassForm& form = *frame.AddControl(std::move(newForm));
    frame.SetCurrentForm(form);
    form.Draw();
    form.Show();
    return true;
}

void VESK::SaveSettings() {
    Tools::SetString(themeKey, *Compass::pSelectedTheme);
    for (auto const& [key, isOn] : switches) {
        Tools::SetBool(key, *isOn);
    }
    Tools::_pAppRegistry->Save();
}

bool VESK::OnAppTerminating(AppRegistry&, bool) {
    // If the app ends while the settings are open, they are applied first, so that SaveSettings
    // stores the result.
    if (auto* const settings = dynamic_cast<Form_settings*>(GetAppFrame()->GetCurrentForm())) {
        settings->Apply();
    }
    SaveSettings();
    // Released last, because SaveSettings dereferences it.
    Compass::pSelectedTheme.reset();
    return true;
}

void VESK::OnForeground() {
    keepScreenOn();
}

void VESK::OnScreenOn() {
    keepScreenOn();
}

} // namespace compass
