/*
 * Paints a panel as one filled round rectangle over its area; each setter stores its value and
 * then reports the change through `_changed`.
 */
#include "platform/controls/Panel.h"

#include "platform/graphics/Painter.h"

namespace Tizen::Ui::Controls {

void Panel::SetBackgroundColor(Graphics::Color color) {
    _background = color;
    _changed();
}

void Panel::SetCornerRadius(int radius) {
    _cornerRadius = radius;
    _changed();
}

void Panel::_paint(platform::Painter& painter) {
    painter.fillRoundRectangle(_area(), {_cornerRadius, _cornerRadius}, _background);
}

} // namespace Tizen::Ui::Controls
