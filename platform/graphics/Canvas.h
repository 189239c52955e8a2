#pragma once

#include "platform/base/String.h"
#include "platform/graphics/Bitmap.h"
#include "platform/graphics/Color.h"

namespace platform {
class Painter;
}

namespace Tizen::Graphics {

enum class HorizontalAlignment { Left, Center, Right };

/// Draws on a control (see `Control::GetCanvasN`), clipped to it, blending by alpha.
class Canvas {
public:
    explicit Canvas(std::shared_ptr<platform::Painter*> target) : _target(std::move(target)) {}

    void FillRectangle(Color color, Rectangle const& rectangle);
    void FillEllipse(Color color, Rectangle const& bounds);
    /// `corner` holds the radii of the corners.
    void FillRoundRectangle(Color color, Rectangle const& rectangle, Dimension corner);

    // Lines and text take the foreground colour.
    void SetForegroundColor(Color color) { _foreground = color; }
    void SetLineWidth(int width) { _lineWidth = width; }
    void DrawLine(Point from, Point to);
    void DrawEllipse(Rectangle const& bounds);
    void DrawRoundRectangle(Rectangle const& rectangle, Dimension corner);
    void DrawText(Point topLeft, Base::String const& text);

    void DrawBitmap(Point topLeft, Bitmap const& bitmap);
    /// Stretched to fill `rectangle`.
    void DrawBitmap(Rectangle const& rectangle, Bitmap const& bitmap);
    /// Turned counter-clockwise about the bitmap's point `pivot`, which lands on `point`.
    void DrawBitmap(Point point, Bitmap const& bitmap, Point pivot, int degrees);

private:
    template <typename Method, typename... Arguments>
    void _draw(Method method, Arguments const&... arguments);

    std::shared_ptr<platform::Painter*> _target;
    Color _foreground = Colors::White;
    int _lineWidth = 1;
};

} // namespace Tizen::Graphics
