#pragma once

#include "apps/ocarina/BaseForm.h"
#include "apps/ocarina/MikeInputCheck.h"
#include "apps/ocarina/NHole.h"
#include "apps/ocarina/PitchPlayer.h"

namespace ocarina {

class FormSetup;
class FormSplash;
class PopupHelp;

/// The instrument: the covered holes choose the note, and breath sounds it; with auto-play, covering a hole
/// does. It also opens the other screens, and loads and saves the settings.
class SorvintaForm final : public BaseForm, public NHoleListener, public MikeEventListener {
public:
    ~SorvintaForm() override;

    void Construct();

    // The microphone is on only in the foreground, and not while help or the settings are open or about to
    // open.
    void OnForeground();
    void OnBackground();
    void OnScreenOn() { OnForeground(); }
    void OnScreenOff() { OnBackground(); }

    result OnInitializing() override;
    result OnTerminating() override;
    void OnUserEventReceivedN(int eventId, std::unique_ptr<ArrayList> arguments) override;
    void OnActionPerformed(Control const& source, int actionId) override;
    void OnTimerExpired(Timer& timer) override;
    void OnBackKey() override { TerminateApp(); }
    void OnHolePressed(int) override { UpdatePitch(); }
    void OnHoleReleased(int) override { UpdatePitch(); }
    void OnMikeLevel(int peak, float crossingRate) override;

private:
    /// What to open once the menu has closed. It stays set until that screen is closed again.
    enum class Request { None, Help, Setup };

    void LoadSettings();
    /// When the settings close, also by the application's end.
    void SaveSettings();
    void CreateHoles();
    void ApplyBackColor(Color color);
    void ApplyHoleColor(Color color);

    bool IsBlowMode() const { return !NLib::__isAutoPlay; }
    void UpdatePitch();
    /// Has the microphone on exactly when breath matters.
    void RestartMicrophone();
    void _stopMicrophone();
    void SetVolumeIcon(int index);
    void _refreshVolumeIcon();
    void UpdateVolumeVisibility();
    void UpdateHintVisibility();

    void ToggleMenu();
    void ShowMenuButtons(bool areShown);
    void _stepMenu();

    void ShowSplash();
    void CloseSplash();
    void ShowHelp();
    void ShowSetup();
    void _onSplashFinished();
    void _onHelpClosed();
    void _onSetupClosed();

    // Each is null if the layout lacks it.
    Button* _menuButton = nullptr;
    Button* _helpButton = nullptr;
    Button* _setupButton = nullptr;
    Label* _volumeIconLabel = nullptr;
    Label* _volumeLabel = nullptr;
    Label* _blowHintLabel = nullptr;
    std::vector<NHole*> _holes;

    PitchPlayer _notePlayer;
    MikeInputCheck _breathDetector;
    bool _isInForeground = false;
    bool _isBlowing = false;
    /// How many have come in a row.
    int _quietBuffers = 0;
    int _volumeIcon = 0;
    bool _isVolumeIconStale = false;

    /// The menu button's picture moves one frame towards the target with each tick.
    int _menuTarget = 0;
    int _menuFrame = 0;
    Request _request = Request::None;

    Timer _splashTimer;
    // Each is null while it is closed. The frame owns the two forms, and this form the popup.
    FormSplash* _splashForm = nullptr;
    FormSetup* _setupForm = nullptr;
    PopupHelp* _helpPopup = nullptr;
};

} // namespace ocarina
