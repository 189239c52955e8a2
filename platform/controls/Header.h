/*
 * A label preset as a bar, with its own background and large, bold, centred text.
 */
#pragma once

#include "platform/controls/Label.h"
#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

/// The title bar of a form.
class Header : public Label {
public:
    Header() {
        namespace look = platform::look;
        SetBackgroundColor(look::surface);
        // Replaces the whole style set by Label; fields not named here take the defaults of
        // TextStyle.
        SetTextStyle(
            {.size = look::scaled(38), .horizontal = Graphics::HorizontalAlignment::Center, .isBold = true});
    }

    void SetTitleText(Base::String const& title) { SetText(title); }
};

} // namespace Tizen::Ui::Controls
