/*
 * Forwards drawing calls to a painter, adding the canvas's own foreground colour and line width
 * where a line or text needs them. Each call ends in `_draw`, which looks up the painter anew
 * through the shared pointer. While that holds null, drawing does nothing, so a canvas may outlive
 * the painter it was drawing with.
 */
#include "platform/graphics/Canvas.h"

#include "platform/graphics/Painter.h"

namespace Tizen::Graphics {

using platform::Painter;

// `method` is a member of `Painter`, and the arguments follow in that method's order: the colour
// goes last there, but first in the canvas's own fill methods.
template <typename Method, typename... Arguments>
void Canvas::_draw(Method method, Arguments const&... arguments) {
    if (Painter* const painter = *_target) {
        (painter->*method)(arguments...);
    }
}

void Canvas::FillRectangle(Color color, Rectangle const& rectangle) {
    _draw(&Painter::fillRectangle, rectangle, color);
}

void Canvas::FillEllipse(Color color, Rectangle const& bounds) {
    _draw(&Painter::fillEllipse, bounds, color);
}

void Canvas::FillRoundRectangle(Color color, Rectangle const& rectangle, Dimension corner) {
    _draw(&Painter::fillRoundRectangle, rectangle, corner, color);
}

void Canvas::DrawLine(Point from, Point to) {
    _draw(&Painter::drawLine, from, to, platform::Pen{_foreground, _lineWidth});
}

void Canvas::DrawEllipse(Rectangle const& bounds) {
    _draw(&Painter::drawEllipse, bounds, platform::Pen{_foreground, _lineWidth});
}

void Canvas::DrawRoundRectangle(Rectangle const& rectangle, Dimension corner) {
    _draw(&Painter::drawRoundRectangle, rectangle, corner, platform::Pen{_foreground, _lineWidth});
}

void Canvas::DrawText(Point topLeft, Base::String const& text) {
    // The canvas has no setting for the text size, so all its text has this one.
    constexpr int fontSize = 22;
    _draw(&Painter::drawTextLine, topLeft, text, platform::TextStyle{.size = fontSize, .color = _foreground});
}

void Canvas::DrawBitmap(Point topLeft, Bitmap const& bitmap) {
    // The size is in layout units: a bitmap 100 pixels wide with a density of 2 covers 50.
    DrawBitmap(Rectangle{topLeft.x, topLeft.y, bitmap.GetWidth(), bitmap.GetHeight()}, bitmap);
}

void Canvas::DrawBitmap(Rectangle const& rectangle, Bitmap const& bitmap) {
    _draw(&Painter::drawBitmap, rectangle, bitmap);
}

void Canvas::DrawBitmap(Point point, Bitmap const& bitmap, Point pivot, int degrees) {
    _draw(&Painter::drawTurnedBitmap, point, bitmap, pivot, degrees);
}

} // namespace Tizen::Graphics
