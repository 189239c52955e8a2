/*
 * Loads the help popup from its layout and turns the confirm button and the back key alike into
 * HelpClosed for the owner. The popup does not close itself: SorvintaForm destroys it when that
 * event arrives.
 */
#include "apps/ocarina/PopupHelp.h"

#include "apps/ocarina/UserEvents.h"

namespace ocarina {
namespace {

constexpr int confirmAction = 101;

} // namespace

void PopupHelp::Construct(Form* owner) {
    SetOwner(owner);
    Popup::Construct("IDP_POPUP_HELP");
}

result PopupHelp::OnInitializing() {
    BasePopup::OnInitializing();
    NLib::InitScreenMetrics();
    SetButtonTextFromResource("IDS_HELP", "IDC_BUTTON_TITLE");
    SetButtonAction("IDC_BUTTON_CONFIRM", confirmAction);
    return Result::Success;
}

void PopupHelp::OnActionPerformed(Control const&, int actionId) {
    if (actionId == confirmAction) {
        SendUserEventToOwner(UserEvent::HelpClosed);
    }
}

void PopupHelp::OnBackKey() {
    SendUserEventToOwner(UserEvent::HelpClosed);
}

} // namespace ocarina
