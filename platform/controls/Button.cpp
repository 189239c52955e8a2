/*
 * Paints the button from its pressed state, with the caption on top and a small gap at either
 * side.
 */
#include "platform/controls/Button.h"

#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

namespace look = platform::look;

Button::Button() {
    SetColor(look::raised);
    SetCornerRadius(look::corner().width);
    SetTextHorizontalAlignment(Graphics::HorizontalAlignment::Center);
}

void Button::SetPressedBackgroundBitmap(Graphics::Bitmap const& bitmap) {
    _pressedBitmap = bitmap;
    _changed();
}

void Button::_paint(platform::Painter& painter) {
    // Without a pressed bitmap the normal one stays in use under a finger, along with the darkened
    // colour.
    _paintBackground(painter, _isPressed() ? look::pressed(GetBackgroundColor()) : GetBackgroundColor(),
                     _isPressed() && !_pressedBitmap.IsEmpty() ? _pressedBitmap : _bitmap());
    _paintText(painter, _area().Inflated(-look::scaled(8), 0));
}

} // namespace Tizen::Ui::Controls
