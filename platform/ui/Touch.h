#pragma once

#include "platform/ui/Control.h"

namespace Tizen::Ui {

class Touch {
public:
    /// Without this, a control takes no further finger while one is on it.
    result SetMultipointEnabled(Control& control, bool isEnabled) const {
        control._isMultipoint = isEnabled;
        return Result::Success;
    }
};

} // namespace Tizen::Ui
