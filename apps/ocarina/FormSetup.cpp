/*
 * Shows the settings screen and changes auto-play and the two colours directly in NLib's global
 * state. A colour button opens a popup, whose closing event comes back here, removes it and
 * refreshes the buttons. The close button and the back key both just notify the caller, which has
 * to take the form away.
 */
#include "apps/ocarina/FormSetup.h"

#include "apps/ocarina/PopupColor.h"
#include "apps/ocarina/UserEvents.h"
#include "platform/controls/CheckButton.h"

namespace ocarina {
namespace {

// Numbered on from Close, so AutoPlayOn is 102 and EditHoleColor is 105. NoAction stays outside
// that range and matches no case in OnActionPerformed.
enum Action { NoAction = -1, Close = 101, AutoPlayOn, AutoPlayOff, EditBackColor, EditHoleColor };

constexpr std::pair<char const*, char const*> labelTexts[] = {
    {"IDC_LABEL_TITLE", "IDS_SETTING"},         {"IDC_LABEL_TITLE1", "IDS_AUTO_PLAY0"},
    {"IDC_LABEL_EXPLAIN1_1", "IDS_AUTO_PLAY1"}, {"IDC_LABEL_EXPLAIN1_2", "IDS_AUTO_PLAY2"},
    {"IDC_LABEL_TITLE2", "IDS_BACK_COLOR0"},    {"IDC_LABEL_EXPLAIN2", "IDS_BACK_COLOR1"},
    {"IDC_LABEL_TITLE3", "IDS_HOLE_COLOR0"},    {"IDC_LABEL_EXPLAIN3", "IDS_HOLE_COLOR1"},
};

} // namespace

FormSetup::~FormSetup() {
    // The form can end while the popup is still open, and it holds the popup by a raw pointer.
    NLib::SafeDestroy(_colorPopup);
}

void FormSetup::Construct() {
    Form::Construct("IDF_FORM_SETUP");
}

result FormSetup::OnInitializing() {
    BaseForm::OnInitializing();
    NLib::InitScreenMetrics();
    SetupControls();
    return Result::Success;
}

void FormSetup::OnUserEventReceivedN(int eventId, std::unique_ptr<ArrayList>) {
    // Confirming and cancelling are handled alike, since the buttons are repainted from whatever
    // colours are now set.
    if (eventId == UserEvent::ColorConfirmed || eventId == UserEvent::ColorCancelled) {
        NLib::SafeDestroy(_colorPopup);
        UpdateColorButtons();
        RequestRedraw(true);
    }
}

void FormSetup::OnActionPerformed(Control const&, int actionId) {
    switch (actionId) {
    case Close:
        SendUserEventToCaller(UserEvent::SetupClosed);
        break;
    case AutoPlayOn:
    case AutoPlayOff:
        // The check button sends one of two ids, and comparing with AutoPlayOn turns that into
        // true or false.
        NLib::__isAutoPlay = actionId == AutoPlayOn;
        break;
    case EditBackColor:
        OpenColorPopup();
        // OpenColorPopup has just set the pointer, so it needs no null check here.
        _colorPopup->SelectBackColor();
        break;
    case EditHoleColor:
        OpenColorPopup();
        _colorPopup->SelectHoleColor();
        break;
    }
}

void FormSetup::OnBackKey() {
    SendUserEventToCaller(UserEvent::SetupClosed);
}

void FormSetup::SetupControls() {
    for (auto const& [label, stringId] : labelTexts) {
        // The table holds the control's name first, while this call wants the string's id first.
        SetLabelTextFromResource(stringId, label);
    }
    SetButtonAction("IDC_BUTTON_CLOSE", Close);
    _backColorButton = SetButtonAction("IDC_BUTTON_BACK_COLOR", EditBackColor);
    _holeColorButton = SetButtonAction("IDC_BUTTON_HOLE_COLOR", EditHoleColor);
    if (auto* const autoPlay = GetControl<CheckButton>("IDC_CHECK_AUTO_PLAY")) {
        autoPlay->SetActionId(AutoPlayOn, AutoPlayOff, NoAction);
        autoPlay->AddActionEventListener(*this);
        // Shows the stored choice, so the button agrees with the setting from the start.
        autoPlay->SetSelected(NLib::__isAutoPlay);
    }
    UpdateColorButtons();
}

void FormSetup::UpdateColorButtons() {
    if (_backColorButton) {
        _backColorButton->SetColor(NLib::__colorBackground);
    }
    if (_holeColorButton) {
        _holeColorButton->SetColor(NLib::__colorForeground);
    }
}

void FormSetup::OpenColorPopup() {
    // An earlier popup has to go first, because the next line overwrites the one pointer to it.
    NLib::SafeDestroy(_colorPopup);
    _colorPopup = new PopupColor;
    _colorPopup->Construct(this);
    _colorPopup->SetShowState(true);
    _colorPopup->Show();
}

} // namespace ocarina
