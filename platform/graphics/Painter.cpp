/*
 * Draws shapes, bitmaps and wrapped text on a bitmap through a cairo context that lives as long as
 * the painter. Rectangles, gradients and stretched bitmaps are painted within an `Inside`, which
 * clips to their area; round rectangles and ellipses share one path made of four corner arcs. Text
 * is wrapped into lines that are measured and drawn with the same font settings. Colour and font
 * stay set in the context from one call to the next, so each method sets what it needs before
 * drawing.
 */
#include "platform/graphics/Painter.h"

#include "platform/base/Parsing.h"

#include <cairo.h>

#include <algorithm>
#include <numbers>

namespace platform {
namespace {

constexpr char const* fontFamily = "DejaVu Sans";
constexpr double quarterTurn = std::numbers::pi / 2;

bool isEmpty(Rectangle const& rectangle) {
    return rectangle.width <= 0 || rectangle.height <= 0;
}

/// Cairo takes only well-formed text, and after any other draws nothing more.
std::string drawable(String const& text) {
    // Each noncharacter is replaced by one U+FFFD, so the rest of the text still appears.
    std::u16string units = text.GetUnits();
    auto const isNoncharacter = [](char16_t unit) {
        return unit >= 0xFFFE || (unit >= 0xFDD0 && unit <= 0xFDEF);
    };
    std::ranges::replace_if(units, isNoncharacter, u'\uFFFD');
    return String(std::move(units)).ToUtf8();
}

} // namespace

// Until it is destroyed, the origin is the area's top left corner and nothing outside the area is
// painted. The destructor undoes both, so these objects must end in the reverse order of their
// creation, as local variables do.
Painter::Inside::Inside(Painter& painter, Rectangle const& area) : _context(painter._context) {
    cairo_save(_context);
    cairo_translate(_context, area.x, area.y);
    // On whole pixels, so that neighbours meet without a seam at any scale.
    cairo_set_antialias(_context, CAIRO_ANTIALIAS_NONE);
    // Cairo would extend a negative size to the other side of the origin; as zero, it clips
    // everything away.
    cairo_rectangle(_context, 0, 0, std::max(area.width, 0), std::max(area.height, 0));
    cairo_clip(_context);
    cairo_set_antialias(_context, CAIRO_ANTIALIAS_DEFAULT);
}

Painter::Inside::~Inside() {
    cairo_restore(_context);
}

// The context holds its own reference to the surface, so the pixels last as long as the painter.
Painter::Painter(Bitmap& target) : _context(cairo_create(target.GetSurface())) {}

Painter::~Painter() {
    cairo_destroy(_context);
}

void Painter::clear() {
    cairo_set_operator(_context, CAIRO_OPERATOR_CLEAR);
    cairo_paint(_context);
    // The operator stays set in the context; without this, later shapes would erase instead of
    // blend.
    cairo_set_operator(_context, CAIRO_OPERATOR_OVER);
}

void Painter::fillRectangle(Rectangle const& rectangle, Color color) {
    Inside const inside(*this, rectangle);
    _setColor(color);
    cairo_paint(_context);
}

void Painter::fillRoundRectangle(Rectangle const& rectangle, Dimension corner, Color color) {
    _traceRoundRectangle(rectangle, corner);
    _setColor(color);
    cairo_fill(_context);
}

// Corners as large as the whole shape are cut to half its sides when traced, so the four arcs
// meet: bounds of 40 by 20 get radii of 20 and 10.
void Painter::fillEllipse(Rectangle const& bounds, Color color) {
    fillRoundRectangle(bounds, bounds.GetSize(), color);
}

void Painter::fillGradient(Rectangle const& rectangle, std::span<Color const> colors, bool isVertical) {
    Inside const inside(*this, rectangle);
    cairo_pattern_t* const gradient = cairo_pattern_create_linear(0, 0, isVertical ? 0 : rectangle.width,
                                                                  isVertical ? rectangle.height : 0);
    for (size_t i = 0; i < colors.size(); ++i) {
        Color const color = colors[i];
        // Spaces the colours evenly: three lie at 0, 0.5 and 1. The division needs at least two of
        // them.
        cairo_pattern_add_color_stop_rgba(
            gradient, static_cast<double>(i) / static_cast<double>(colors.size() - 1), color.red / 255.0,
            color.green / 255.0, color.blue / 255.0, color.alpha / 255.0);
    }
    cairo_set_source(_context, gradient);
    cairo_paint(_context);
    // The context keeps its own reference to the pattern, so this one can go.
    cairo_pattern_destroy(gradient);
}

void Painter::drawLine(Point from, Point to, Pen pen) {
    // Through the middles of the two pixels, and covering both.
    cairo_move_to(_context, from.x + 0.5, from.y + 0.5);
    cairo_line_to(_context, to.x + 0.5, to.y + 0.5);
    // The square cap adds half the line width at each end: from x = 2 to 5 with a width of 1, the
    // line covers 2 to 6, four whole pixels.
    cairo_set_line_cap(_context, CAIRO_LINE_CAP_SQUARE);
    _stroke(pen);
}

void Painter::drawEllipse(Rectangle const& bounds, Pen pen) {
    drawRoundRectangle(bounds, bounds.GetSize(), pen);
}

void Painter::drawRoundRectangle(Rectangle const& rectangle, Dimension corner, Pen pen) {
    // Through the middles of the rectangle's outermost pixels.
    cairo_save(_context);
    cairo_translate(_context, 0.5, 0.5);
    // One less on each side, since the path joins pixel middles: for a width of 10 it runs from
    // 0.5 to 9.5, and a pen of 1 covers exactly 0 to 10.
    _traceRoundRectangle({rectangle.x, rectangle.y, rectangle.width - 1, rectangle.height - 1}, corner);
    _stroke(pen);
    cairo_restore(_context);
}

void Painter::drawBitmap(Rectangle const& rectangle, Bitmap const& bitmap) {
    // A bitmap without usable pixels also reports a size of 0. The scale below must be neither
    // infinite nor zero, as either would put the context into an error state that stops all
    // further drawing.
    if (isEmpty(rectangle) || bitmap.GetWidth() == 0 || bitmap.GetHeight() == 0) {
        return;
    }
    Inside const inside(*this, rectangle);
    cairo_scale(_context, static_cast<double>(rectangle.width) / bitmap.GetWidth(),
                static_cast<double>(rectangle.height) / bitmap.GetHeight());
    cairo_set_source_surface(_context, bitmap.GetSurface(), 0, 0);
    // Otherwise a stretched picture would fade out along its edges.
    cairo_pattern_set_extend(cairo_get_source(_context), CAIRO_EXTEND_PAD);
    cairo_paint(_context);
}

void Painter::drawTurnedBitmap(Point point, Bitmap const& bitmap, Point pivot, int degrees) {
    if (bitmap.IsEmpty()) {
        return;
    }
    cairo_save(_context);
    cairo_translate(_context, point.x, point.y);
    // With y growing downwards, cairo's positive angles turn clockwise, hence the minus sign.
    cairo_rotate(_context, -quarterTurn * degrees / 90);
    // Puts the pivot on the origin, which has been moved to `point`, so the turn leaves it in
    // place.
    cairo_set_source_surface(_context, bitmap.GetSurface(), -pivot.x, -pivot.y);
    cairo_pattern_set_filter(cairo_get_source(_context), CAIRO_FILTER_BILINEAR);
    cairo_paint(_context);
    cairo_restore(_context);
}

void Painter::drawText(Rectangle const& area, String const& text, TextStyle const& style) {
    if (text.IsEmpty()) {
        return;
    }
    std::vector<String> const lines = _wrap(area.width, text, style);
    int const height = static_cast<int>(lines.size()) * lineHeight(style);
    // Two lines of 26 in an area 100 high start 24 below its top. Text higher than the area sticks
    // out equally above and below.
    int y = area.y + (style.vertical == VerticalAlignment::Middle ? (area.height - height) / 2 : 0);
    for (String const& line : lines) {
        // Negative for a single word wider than the area, which then sticks out on both sides if
        // centred, and on the left if right-aligned.
        int const slack = area.width - textWidth(line, style);
        int const indent = style.horizontal == HorizontalAlignment::Left     ? 0
                           : style.horizontal == HorizontalAlignment::Center ? slack / 2
                                                                             : slack;
        drawTextLine({area.x + indent, y}, line, style);
        y += lineHeight(style);
    }
}

void Painter::drawTextLine(Point topLeft, String const& text, TextStyle const& style) {
    _setFont(style);
    _setColor(style.color);
    cairo_font_extents_t font;
    cairo_font_extents(_context, &font);
    // Centres the font's height in the line: with a line height of 26, an ascent of 18 and a
    // descent of 4, the baseline is at 20, leaving 2 above and below.
    double const baseline = (lineHeight(style) + font.ascent - font.descent) / 2;
    cairo_move_to(_context, topLeft.x, topLeft.y + baseline);
    cairo_show_text(_context, drawable(text).c_str());
    // Showing text leaves a current point behind, from which the next arc would otherwise draw a
    // connecting line.
    cairo_new_path(_context);
}

int Painter::textWidth(String const& text, TextStyle const& style) {
    _setFont(style);
    cairo_text_extents_t extents;
    cairo_text_extents(_context, drawable(text).c_str(), &extents);
    // The advance includes spaces at the ends, which the inked extents would miss.
    return static_cast<int>(std::ceil(extents.x_advance));
}

// Wraps just as `drawText` does, so the result is the height that it fills; empty text has no
// lines and gives 0.
int Painter::textHeight(int width, String const& text, TextStyle const& style) {
    return static_cast<int>(_wrap(width, text, style).size()) * lineHeight(style);
}

int Painter::lineHeight(TextStyle const& style) {
    // 1.3 times the size in whole numbers: 22 gives 28.
    return style.size * 13 / 10;
}

void Painter::_setColor(Color color) {
    cairo_set_source_rgba(_context, color.red / 255.0, color.green / 255.0, color.blue / 255.0,
                          color.alpha / 255.0);
}

void Painter::_setFont(TextStyle const& style) {
    constexpr int maxSize = 1000;
    cairo_select_font_face(_context, fontFamily, CAIRO_FONT_SLANT_NORMAL,
                           style.isBold ? CAIRO_FONT_WEIGHT_BOLD : CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(_context, std::clamp(style.size, 1, maxSize));

    // The picture gets scaled, so the desktop's subpixel and hinting settings must not apply.
    cairo_font_options_t* const options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
    cairo_set_font_options(_context, options);
    cairo_font_options_destroy(options);
}

void Painter::_traceRoundRectangle(Rectangle const& rectangle, Dimension corner) {
    // The path stays empty, so the fill or stroke that follows has nothing to draw.
    if (isEmpty(rectangle)) {
        return;
    }
    constexpr double sharpCorner = 0.01;
    // Never zero, because cairo can't scale by that in `_traceCorner`, and at most half the side,
    // so that opposite corners don't cross: a corner of 80 on a width of 100 becomes 50.
    double const radiusX = std::clamp<double>(corner.width, sharpCorner, rectangle.width / 2.0);
    double const radiusY = std::clamp<double>(corner.height, sharpCorner, rectangle.height / 2.0);
    double const left = rectangle.x + radiusX;
    double const top = rectangle.y + radiusY;
    double const right = rectangle.x - radiusX + rectangle.width;
    double const bottom = rectangle.y - radiusY + rectangle.height;
    // The order matters: the arcs run clockwise from the bottom right, and cairo joins each to the
    // one before with a straight line, which makes the sides.
    _traceCorner(right, bottom, radiusX, radiusY, 0);
    _traceCorner(left, bottom, radiusX, radiusY, 1);
    _traceCorner(left, top, radiusX, radiusY, 2);
    _traceCorner(right, top, radiusX, radiusY, 3);
    cairo_close_path(_context);
}

// Stretches a quarter of a unit circle to the two radii. Restoring resets the scale but keeps the
// path, so a later stroke has the same width all round.
void Painter::_traceCorner(double x, double y, double radiusX, double radiusY, int quarter) {
    cairo_save(_context);
    cairo_translate(_context, x, y);
    cairo_scale(_context, radiusX, radiusY);
    cairo_arc(_context, 0, 0, 1, quarter * quarterTurn, (quarter + 1) * quarterTurn);
    cairo_restore(_context);
}

void Painter::_stroke(Pen pen) {
    _setColor(pen.color);
    cairo_set_line_width(_context, pen.width);
    cairo_stroke(_context);
}

// Fills each line with words as long as they fit. If "one two" fits but "one two three" doesn't,
// "three" starts the next line. Words are never split, so one that is too wide gets a line to
// itself and overflows.
std::vector<String> Painter::_wrap(int width, String const& text, TextStyle const& style) {
    std::vector<String> lines;
    std::string const utf8 = text.ToUtf8();
    for (std::string_view rest = utf8; !rest.empty();) {
        std::string_view paragraph = takeUntil(rest, "\n");
        // Begins a line for every paragraph, which also ensures that `lines.back()` exists below.
        lines.emplace_back(takeWord(paragraph));
        while (!paragraph.empty()) {
            String const word(takeWord(paragraph));
            if (String longer = lines.back() + " " + word; textWidth(longer, style) <= width) {
                lines.back() = std::move(longer);
            } else {
                lines.push_back(word);
            }
        }
    }
    return lines;
}

} // namespace platform
