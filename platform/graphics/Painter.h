#pragma once

#include "platform/graphics/Canvas.h"

#include <vector>

struct _cairo;

namespace platform {

using Tizen::Base::String;
using Tizen::Graphics::Bitmap;
using Tizen::Graphics::Color;
using Tizen::Graphics::Dimension;
using Tizen::Graphics::HorizontalAlignment;
using Tizen::Graphics::Point;
using Tizen::Graphics::Rectangle;

enum class VerticalAlignment { Top, Middle };

struct TextStyle {
    int size = 0;
    Color color = Tizen::Graphics::Colors::White;
    HorizontalAlignment horizontal = HorizontalAlignment::Left;
    VerticalAlignment vertical = VerticalAlignment::Middle;
    bool isBold = false;
};

struct Pen {
    Color color;
    int width = 1;
};

/// Draws into a bitmap with Cairo, in the bitmap's units: what canvases and the platform's controls paint
/// with.
class Painter {
public:
    /// While it lives, the painter draws only inside `area` and counts from its top left corner.
    class Inside {
    public:
        Inside(Painter& painter, Rectangle const& area);
        Inside(Inside const&) = delete;
        ~Inside();

    private:
        _cairo* _context;
    };

    explicit Painter(Bitmap& target);
    Painter(Painter const&) = delete;
    ~Painter();

    /// Makes everything transparent.
    void clear();

    void fillRectangle(Rectangle const& rectangle, Color color);
    void fillRoundRectangle(Rectangle const& rectangle, Dimension corner, Color color);
    void fillEllipse(Rectangle const& bounds, Color color);
    /// Runs through `colors` at even distances, from left to right or from top to bottom.
    void fillGradient(Rectangle const& rectangle, std::span<Color const> colors, bool isVertical);

    void drawLine(Point from, Point to, Pen pen);
    void drawEllipse(Rectangle const& bounds, Pen pen);
    void drawRoundRectangle(Rectangle const& rectangle, Dimension corner, Pen pen);

    /// An empty bitmap draws nothing.
    void drawBitmap(Rectangle const& rectangle, Bitmap const& bitmap);
    void drawTurnedBitmap(Point point, Bitmap const& bitmap, Point pivot, int degrees);

    /// Breaks lines at line feeds, and at blanks to stay within the width.
    void drawText(Rectangle const& area, String const& text, TextStyle const& style);
    /// One line, ignoring the style's alignment.
    void drawTextLine(Point topLeft, String const& text, TextStyle const& style);
    int textWidth(String const& text, TextStyle const& style);
    /// What `drawText` needs in an area of that width.
    int textHeight(int width, String const& text, TextStyle const& style);
    static int lineHeight(TextStyle const& style);

private:
    void _setColor(Color color);
    void _setFont(TextStyle const& style);
    void _traceRoundRectangle(Rectangle const& rectangle, Dimension corner);
    void _traceCorner(double x, double y, double radiusX, double radiusY, int quarter);
    void _stroke(Pen pen);
    std::vector<String> _wrap(int width, String const& text, TextStyle const& style);

    _cairo* _context;
};

} // namespace platform
