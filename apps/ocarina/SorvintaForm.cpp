/*
 * Turns covered holes and microphone levels into notes. Hole events and OnMikeLevel both lead to
 * UpdatePitch, which reads the holes and the breath flag afresh. Initialization hides the form and
 * starts a timer for the splash; the splash's end shows the form, starts the redraw ticks and may
 * turn on the microphone. Each tick steps the menu picture and loads a changed volume picture.
 * Help and settings wait in _request until the menu has closed, and the microphone stays off until
 * that screen reports back by a user event.
 */
#include "apps/ocarina/SorvintaForm.h"

#include "apps/ocarina/FormSetup.h"
#include "apps/ocarina/FormSplash.h"
#include "apps/ocarina/PopupHelp.h"
#include "apps/ocarina/UserEvents.h"
#include "platform/base/Numbers.h"

namespace ocarina {
namespace {

enum Action { MenuAction = 101, HelpAction = 102, SetupAction = 103 };

struct Note {
    int octave;
    int semitone;
};

/// By the covered holes: top left counts 1, top right 2, bottom left 4 and bottom right 8.
constexpr Note fingerings[] = {{5, 0},  {4, 1}, {4, 11}, {4, 3},  {4, 9}, {4, 5}, {4, 8}, {4, 4},
                               {4, 10}, {3, 9}, {3, 7},  {3, 11}, {4, 7}, {4, 2}, {4, 6}, {4, 0}};

constexpr char const* settingsSection = "Setup";
constexpr char const* backColorKey = "BackColor";
constexpr char const* holeColorKey = "HoleColor";
constexpr char const* autoPlayKey = "AutoPlay";
constexpr char const* firstBlowKey = "FirstBlow";
constexpr Color defaultBackColor{226, 100, 111};
constexpr Color defaultHoleColor{255, 194, 48};

// On OnMikeLevel's scale a peak of 153 is the first to reach this: 26 / 128 is about 0.203, while
// 25 / 128 is about 0.195.
constexpr float blowingLevel = 0.2f;
/// A gentle breath flickers around the level that begins a note, so only a stretch below this one ends the
/// note. Were it much lower, the room, and the ocarina's own sound in it, would hold the note for ever.
constexpr float quietLevel = 0.15f;
// The third quiet buffer in a row ends the note; one or two between louder ones leave it sounding.
constexpr int quietBuffersAfterBreath = 3;
constexpr int volumeIconCount = 16;
/// The menu's pictures are the frames between these two.
constexpr int menuClosed = 0;
// Opening shows pictures 1 to 4 and closing 4 to 1; the ends 0 and 5 only mark where to stop.
constexpr int menuOpen = 5;
constexpr int splashDelay = 5;

// A key that was never stored reads as 0, which means auto-play off and no first breath yet.
int readSetting(char const* key) {
    int value = 0;
    NLib::GetRegInt(settingsSection, key, value, 0);
    return value;
}

void setShown(Control* control, bool isShown) {
    if (control) {
        control->SetShowState(isShown);
    }
}

} // namespace

SorvintaForm::~SorvintaForm() {
    NLib::SafeDestroy(_helpPopup);
}

void SorvintaForm::Construct() {
    Form::Construct("IDF_FORM");
}

void SorvintaForm::OnForeground() {
    // Set first, because RestartMicrophone reads it.
    _isInForeground = true;
    RestartMicrophone();
}

void SorvintaForm::OnBackground() {
    _isInForeground = false;
    _stopMicrophone();
}

result SorvintaForm::OnInitializing() {
    BaseForm::OnInitializing();
    NLib::InitScreenMetrics();
    SetShowState(false);
    // Must come before CreateHoles, which hands the loaded colours to the holes. The
    // ApplyBackColor within finds no holes yet and colours just the form.
    LoadSettings();

    _notePlayer.Construct();
    _breathDetector.SetListener(this);
    // Without a microphone, auto-play still works.
    _breathDetector.Construct();

    _menuButton = SetButtonAction("IDC_BUTTON_MENU", MenuAction);
    _helpButton = SetButtonAction("IDC_BUTTON_HELP", HelpAction);
    _setupButton = SetButtonAction("IDC_BUTTON_SETUP", SetupAction);
    // The menu starts closed, as the initial _menuTarget says, so its two buttons must start
    // hidden.
    ShowMenuButtons(false);
    _volumeIconLabel = GetControl<Label>("IDC_LABEL_ICON_VOLUME");
    _volumeLabel = GetControl<Label>("IDC_LABEL_VOLUME");
    _blowHintLabel = GetControl<Label>("IDC_LABEL_ICON_BLOW");
    CreateHoles();

    _splashTimer.Construct(*this);
    _splashTimer.Start(splashDelay);
    return Result::Success;
}

result SorvintaForm::OnTerminating() {
    // A settings form that is still open means that _onSetupClosed, which otherwise saves, has not
    // run.
    if (_setupForm) {
        SaveSettings();
    }
    return BaseForm::OnTerminating();
}

void SorvintaForm::OnUserEventReceivedN(int eventId, std::unique_ptr<ArrayList>) {
    // A screen can report twice before its first report arrives, as by a tap and the back key together.
    if (eventId == UserEvent::SplashFinished && _splashForm) {
        _onSplashFinished();
    } else if (eventId == UserEvent::HelpClosed && _helpPopup) {
        _onHelpClosed();
    } else if (eventId == UserEvent::SetupClosed && _setupForm) {
        _onSetupClosed();
    }
}

void SorvintaForm::OnActionPerformed(Control const&, int actionId) {
    // The menu is closing, and then opens what was asked for.
    if (_request != Request::None) {
        return;
    }
    if (actionId == MenuAction) {
        ToggleMenu();
    } else if (actionId == HelpAction || actionId == SetupAction) {
        // Set before the menu closes, so that _stepMenu finds it at the last frame, and so that a
        // return to the foreground meanwhile does not turn the microphone on.
        _request = actionId == HelpAction ? Request::Help : Request::Setup;
        _stopMicrophone();
        ToggleMenu();
    }
}

void SorvintaForm::OnTimerExpired(Timer& timer) {
    if (&timer == &_splashTimer) {
        ShowSplash();
    } else if (IsRedrawTimer(timer)) {
        // Both may mark the form for redraw, so they run before the base class, which repaints a
        // marked form in this same tick and restarts the timer.
        _refreshVolumeIcon();
        _stepMenu();
    }
    BaseForm::OnTimerExpired(timer);
}

void SorvintaForm::OnMikeLevel(int peak, float) {
    // Maps a peak of 127 to 0 and one of 255 to 1; lower peaks become negative.
    float const level = static_cast<float>(peak - 127) / 128;
    // A level of 1 would give 16, so it is capped at the last picture, 15. The cast cuts towards
    // zero: a peak of 120 still gives 0, while 119 gives -1.
    SetVolumeIcon(std::min(static_cast<int>(level * volumeIconCount), volumeIconCount - 1));

    _quietBuffers = level < quietLevel ? _quietBuffers + 1 : 0;
    // A level of 0.17 cannot begin a note, but it holds one that sounds and sets the count of
    // quiet buffers back to 0.
    bool const isBlowing = level >= blowingLevel || (_isBlowing && _quietBuffers < quietBuffersAfterBreath);
    if (isBlowing == _isBlowing) {
        return;
    }
    _isBlowing = isBlowing;
    UpdatePitch();
    // The first breath dismisses the hint for good: the stored 1 keeps UpdateHintVisibility from
    // showing it again, in later runs too.
    if (isBlowing && _blowHintLabel && _blowHintLabel->GetShowState()) {
        _blowHintLabel->SetShowState(false);
        NLib::SetRegInt(settingsSection, firstBlowKey, 1);
    }
}

void SorvintaForm::LoadSettings() {
    NLib::GetRegColor(settingsSection, backColorKey, NLib::__colorBackground, defaultBackColor);
    ApplyBackColor(NLib::__colorBackground);
    NLib::GetRegColor(settingsSection, holeColorKey, NLib::__colorForeground, defaultHoleColor);
    NLib::__isAutoPlay = readSetting(autoPlayKey) == 1;
}

void SorvintaForm::SaveSettings() {
    NLib::SetRegColor(settingsSection, holeColorKey, NLib::__colorForeground);
    NLib::SetRegColor(settingsSection, backColorKey, NLib::__colorBackground);
    NLib::SetRegInt(settingsSection, autoPlayKey, NLib::__isAutoPlay ? 1 : 0);
}

void SorvintaForm::CreateHoles() {
    auto* const panel = GetControl<Panel>("IDC_PANEL_HOLE");
    if (!panel) {
        return;
    }
    // The right and bottom parts take what the halving drops, so a panel 721 wide splits into 360
    // and 361 without a gap.
    int const left = panel->GetWidth() / 2;
    int const right = panel->GetWidth() - left;
    int const top = panel->GetHeight() / 2;
    int const bottom = panel->GetHeight() - top;
    Rectangle const quarters[] = {
        {0, 0, left, top}, {left, 0, right, top}, {0, top, left, bottom}, {left, top, right, bottom}};

    // The order of the quarters decides each hole's bit in UpdatePitch, so it must match the order
    // that the fingerings table counts by.
    for (int index = 0; Rectangle const& quarter : quarters) {
        auto hole = std::make_unique<NHole>();
        hole->Construct(quarter, panel);
        hole->SetHoleColor(NLib::__colorForeground);
        hole->SetBackColor(NLib::__colorBackground);
        // Holes count from 0 but the layout's markers from 1: after this increment the first hole
        // looks up IDC_LABEL_HOLE1.
        hole->SetIndex(index++);
        hole->SetListener(this);
        // The layout marks the place of each ellipse with a label.
        if (auto* const marker = panel->GetControl<Label>("IDC_LABEL_HOLE" + Integer::ToString(index))) {
            marker->SetShowState(false);
            // The marker's position is relative to the panel, while the hole needs its ellipse
            // relative to its own corner.
            Point const position = marker->GetPosition() - quarter.GetTopLeft();
            hole->SetHoleRect({position.x, position.y, marker->GetWidth(), marker->GetHeight()});
        }
        _holes.push_back(panel->AddControl(std::move(hole)));
    }
}

void SorvintaForm::ApplyBackColor(Color color) {
    SetBackgroundColor(color);
    for (NHole* hole : _holes) {
        hole->SetBackColor(color);
    }
    MarkForRedraw();
}

void SorvintaForm::ApplyHoleColor(Color color) {
    for (NHole* hole : _holes) {
        hole->SetHoleColor(color);
    }
    MarkForRedraw();
}

void SorvintaForm::UpdatePitch() {
    unsigned covered = 0;
    for (size_t i = 0; i < _holes.size(); ++i) {
        // One bit for each hole: top left and bottom left give 1 + 4 = 5, which picks {4, 5}. Four
        // holes keep the sum between 0 and 15, the range of the table.
        covered |= _holes[i]->IsPressed() << i;
    }
    // With breath, no covered hole is a fingering too and sounds {5, 0}. Auto-play has no breath
    // to go by, so there it means silence.
    if (IsBlowMode() ? _isBlowing : covered != 0) {
        _notePlayer.SetPitch(fingerings[covered].octave, fingerings[covered].semitone);
    } else {
        _notePlayer.Stop();
    }
}

void SorvintaForm::RestartMicrophone() {
    // The splash ends by the clock, in the background too.
    if (_isInForeground && IsBlowMode() && _request == Request::None) {
        _breathDetector.Start();
    } else {
        _stopMicrophone();
    }
}

void SorvintaForm::_stopMicrophone() {
    _breathDetector.Stop();
    // Nothing would report the end of this breath, and its note would go on for ever.
    SetVolumeIcon(0);
    // The flag must fall before UpdatePitch, which reads it to choose between playing and
    // stopping.
    if (_isBlowing) {
        _isBlowing = false;
        UpdatePitch();
    }
}

// Only notes the change. The picture is loaded at the next redraw tick, once, however many levels
// arrive in between.
void SorvintaForm::SetVolumeIcon(int index) {
    if (index != _volumeIcon) {
        _volumeIcon = index;
        _isVolumeIconStale = true;
    }
}

void SorvintaForm::_refreshVolumeIcon() {
    if (!_isVolumeIconStale) {
        return;
    }
    _isVolumeIconStale = false;
    // A stretch that lies wholly below silence has no picture.
    auto const icon =
        _volumeIcon < 0 ? nullptr : NLib::LoadBitmap("volume_" + Integer::ToString(_volumeIcon) + ".png");
    // Without a new picture the label keeps its last one.
    if (icon && _volumeLabel) {
        _volumeLabel->SetBackgroundBitmap(*icon);
    }
    MarkForRedraw();
}

void SorvintaForm::UpdateVolumeVisibility() {
    setShown(_volumeIconLabel, IsBlowMode());
    setShown(_volumeLabel, IsBlowMode());
}

void SorvintaForm::UpdateHintVisibility() {
    setShown(_blowHintLabel, IsBlowMode() && readSetting(firstBlowKey) == 0);
    UpdateVolumeVisibility();
}

void SorvintaForm::ToggleMenu() {
    // The target and not the frame tells the direction, so a press halfway reverses the menu. The
    // picture then jumps to the far end: closing starts at 4 even if opening had reached only 2.
    bool const opens = _menuTarget == menuClosed;
    _menuTarget = opens ? menuOpen : menuClosed;
    _menuFrame = opens ? menuClosed + 1 : menuOpen - 1;
    ShowMenuButtons(opens);
}

void SorvintaForm::ShowMenuButtons(bool areShown) {
    setShown(_helpButton, areShown);
    setShown(_setupButton, areShown);
}

void SorvintaForm::_stepMenu() {
    // At rest there is nothing to draw. Past this check a step remains, so a waiting request is
    // served once, by the step that reaches the target.
    if (_menuFrame == _menuTarget) {
        return;
    }
    // The package's files really are spelled like this.
    String const name = "icon_memu_" + Integer::ToString(_menuFrame);
    if (auto const normal = NLib::LoadBitmap(name + ".png"); normal && _menuButton) {
        _menuButton->SetNormalBackgroundBitmap(*normal);
    }
    if (auto const pressed = NLib::LoadBitmap(name + "p.png"); pressed && _menuButton) {
        _menuButton->SetPressedBackgroundBitmap(*pressed);
    }
    _menuFrame += _menuFrame < _menuTarget ? 1 : -1;
    if (_menuFrame == _menuTarget && _request == Request::Setup) {
        ShowSetup();
    } else if (_menuFrame == _menuTarget && _request == Request::Help) {
        ShowHelp();
    }
    MarkForRedraw();
}

void SorvintaForm::ShowSplash() {
    auto splash = std::make_unique<FormSplash>();
    splash->Construct(this);
    _splashForm = GetFrame()->AddControl(std::move(splash));
    GetFrame()->SetCurrentForm(*_splashForm);
    _splashForm->RequestRedraw(true);
}

void SorvintaForm::CloseSplash() {
    // The frame gets another current form before the splash is removed.
    GetFrame()->SetCurrentForm(*this);
    GetFrame()->RequestRedraw(true);
    // Clearing the pointer is what makes OnUserEventReceivedN ignore a second report.
    GetFrame()->RemoveControl(*std::exchange(_splashForm, nullptr));
}

void SorvintaForm::ShowHelp() {
    NLib::SafeDestroy(_helpPopup);
    _helpPopup = new PopupHelp;
    _helpPopup->Construct(this);
    _helpPopup->SetShowState(true);
    _helpPopup->Show();
}

void SorvintaForm::ShowSetup() {
    auto form = std::make_unique<FormSetup>();
    // Taken before the move below leaves the unique_ptr empty.
    _setupForm = form.get();
    _setupForm->Construct();
    ShowForm(std::move(form), this);
}

void SorvintaForm::_onSplashFinished() {
    CloseSplash();
    UpdateHintVisibility();
    RestartMicrophone();
    // The redraw ticks begin here, and with them the menu's steps and the volume pictures.
    StartTimer();
    SetShowState(true);
    MarkForRedraw();
}

void SorvintaForm::_onHelpClosed() {
    NLib::SafeDestroy(_helpPopup);
    MarkForRedraw();
    // Must be cleared before RestartMicrophone, which keeps the microphone off while a request
    // stands.
    _request = Request::None;
    RestartMicrophone();
}

void SorvintaForm::_onSetupClosed() {
    std::exchange(_setupForm, nullptr)->CloseCurrentForm();
    GetFrame()->SetCurrentForm(*this);

    // What is saved and applied here comes from the NLib globals; the event itself carries no
    // result.
    SaveSettings();
    ApplyHoleColor(NLib::__colorForeground);
    ApplyBackColor(NLib::__colorBackground);
    UpdateHintVisibility();

    _request = Request::None;
    RestartMicrophone();
    // Auto-play may have been switched while fingers were on the holes.
    UpdatePitch();
}

} // namespace ocarina
