/*
 * Stores a caption with its style and background, and paints the background first and the text
 * over it. The setters store a value and then call _changed(), so a new setter that affects the
 * look should do the same. The painting helpers are separate so that derived controls can combine
 * them differently.
 */
#include "platform/controls/Label.h"

#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

using namespace Graphics;
using platform::Painter;

Label::Label() : _style(platform::look::textStyle(HorizontalAlignment::Left)) {}

result Label::Construct(Rectangle const& bounds, Base::String const& text) {
    SetBounds(bounds);
    SetText(text);
    return Result::Success;
}

void Label::SetText(Base::String const& text) {
    _text = text;
    _changed();
}

void Label::SetTextStyle(platform::TextStyle const& style) {
    _style = style;
    _changed();
}

void Label::SetTextColor(Color color) {
    _style.color = color;
    _changed();
}

void Label::SetTextHorizontalAlignment(HorizontalAlignment alignment) {
    _style.horizontal = alignment;
    _changed();
}

void Label::SetBackgroundColor(Color color) {
    _backgroundColor = color;
    _changed();
}

void Label::SetBackgroundBitmap(Bitmap const& bitmap) {
    _backgroundBitmap = bitmap;
    _changed();
}

void Label::SetCornerRadius(int radius) {
    _cornerRadius = radius;
    _changed();
}

void Label::_paint(Painter& painter) {
    _paintBackground(painter, _backgroundColor, _backgroundBitmap);
    _paintText(painter, _area());
}

// Colour and bitmap are parameters, so a derived control can paint with others than the stored
// ones, while the corner radius always comes from the label. A bitmap wins over both: with one
// set, neither colour nor radius has an effect.
void Label::_paintBackground(Painter& painter, Color color, Bitmap const& bitmap) const {
    if (!bitmap.IsEmpty()) {
        painter.drawBitmap(_area(), bitmap);
    } else if (_cornerRadius > 0) {
        painter.fillRoundRectangle(_area(), {_cornerRadius, _cornerRadius}, color);
    } else {
        painter.fillRectangle(_area(), color);
    }
}

void Label::_paintText(Painter& painter, Rectangle const& area) const {
    painter.drawText(area, _text, _style);
}

} // namespace Tizen::Ui::Controls
