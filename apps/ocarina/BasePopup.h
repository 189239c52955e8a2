#pragma once

#include "apps/ocarina/BaseScreen.h"
#include "platform/controls/Form.h"
#include "platform/controls/Popup.h"

namespace ocarina {

/// The base of the app's popups. The form that makes one owns it, and ends it with `NLib::SafeDestroy`.
class BasePopup : public BaseScreen<Popup> {
public:
    result OnInitializing() override;

    void SetOwner(Form* owner) { _owner = owner; }
    void SendUserEventToOwner(int eventId);

private:
    Form* _owner = nullptr;
};

} // namespace ocarina
