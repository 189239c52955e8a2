#pragma once

#include "apps/ocarina/BasePopup.h"

namespace ocarina {

/// Shows the help text until it is confirmed, and then reports `UserEvent::HelpClosed`.
class PopupHelp final : public BasePopup {
public:
    void Construct(Form* owner);

    result OnInitializing() override;
    void OnActionPerformed(Control const& source, int actionId) override;
    void OnBackKey() override;
};

} // namespace ocarina
