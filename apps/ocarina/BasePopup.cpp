/*
 * Sets a popup's title before the shared initialisation and reports its events to the owner, if
 * any.
 */
#include "apps/ocarina/BasePopup.h"

namespace ocarina {

result BasePopup::OnInitializing() {
    if (!_title.IsEmpty()) {
        SetTitleText(_title);
    }
    return BaseScreen::OnInitializing();
}

void BasePopup::SendUserEventToOwner(int eventId) {
    if (_owner) {
        _owner->SendUserEvent(eventId, nullptr);
    }
}

} // namespace ocarina
