/*
 * Draws the debug marks for a text: a shifted red copy through the formatter, then a frame and
 * alignment arrows through the line renderer. The lines are worked out in fractions of the
 * viewport, and inClipSpace converts them point by point. Without a line renderer only the red
 * copy appears.
 */
#include "swf/TextHighlight.h"

#include "font3/FontBBOXCaluclator.h"
#include "font3/TextFormatter.h"
#include "gfx/LineRenderer/LineRenderer.h"
#include "math/Matrix.h"
#include "swf/RenderContext.h"

namespace swf {
namespace {

using LineVertex = gfx::LineRenderer::Vertex;

constexpr gfx::Argb highlightColor = 0xFFFF0000;
constexpr gfx::Argb arrowColor = 0xFF880000;
/// In fractions of the viewport.
constexpr float arrowLength = 0.03f;
constexpr float arrowHeadSize = 0.008f;

LineVertex inClipSpace(float x, float y, gfx::Argb color) {
    constexpr float depth = 0.5f;
    // Fractions run down from the top left corner, clip space up from the centre: (0.25, 0.25)
    // becomes (-0.5, 0.5).
    return {x * 2 - 1, 1 - y * 2, depth, color};
}

void drawStrip(std::span<LineVertex const> points) {
    if (gfx::LineRenderer* const lines = gfx::LineRenderer::instance()) {
        lines->draw(points.data(), static_cast<uint32_t>(points.size()), gfx::LineRenderer::Strip,
                    math::m44Identity, true);
    }
}

void drawFrame(font3::Rect const& box) {
    auto const corner = [](float x, float y) { return inClipSpace(x, y, highlightColor); };
    // The first corner comes again at the end, because a strip doesn't close itself.
    LineVertex const loop[] = {corner(box.left, box.top), corner(box.right, box.top),
                               corner(box.right, box.bottom), corner(box.left, box.bottom),
                               corner(box.left, box.top)};
    drawStrip(loop);
}

/// (dx, dy) is one of the four unit directions.
void drawArrow(Matrix const& anchor, float dx, float dy) {
    auto const point = [&](float along, float aside) {
        return inClipSpace(anchor.tx + dx * along - dy * aside, anchor.ty + dy * along + dx * aside,
                           arrowColor);
    };
    LineVertex const tip = point(arrowLength, 0);
    // Passing the tip twice draws the shaft and both barbs in one strip.
    LineVertex const strokes[] = {point(0, 0), tip, point(arrowLength - arrowHeadSize, arrowHeadSize), tip,
                                  point(arrowLength - arrowHeadSize, -arrowHeadSize)};
    drawStrip(strokes);
}

void drawAlignmentArrows(font3::TextFormat const& format, Matrix const& anchor) {
    // Centre matches both sides of an axis and so gets two opposite arrows.
    auto const drawIf = [&](uint32_t align, font3::Align side, float dx, float dy) {
        if (align == side || align == font3::AlignCenter) {
            drawArrow(anchor, dx, dy);
        }
    };
    drawIf(format.hAlign, font3::AlignLeft, 1, 0);
    drawIf(format.hAlign, font3::AlignRight, -1, 0);
    drawIf(format.vAlign, font3::AlignTop, 0, -1);
    drawIf(format.vAlign, font3::AlignBottom, 0, 1);
}

} // namespace

void drawTextHighlight(font3::TextFormatter& formatter, RenderContext const& context) {
    font3::Rect const box = formatter.getRect();
    // All four sides move by one pixel, so the size of the box stays the same. The formatter keeps
    // this rectangle; TextState::render sets its own before each draw.
    formatter.setRect({box.left + 1, box.top + 1, box.right + 1, box.bottom + 1});
    formatter.setColor(highlightColor);
    formatter.draw();
    context.hud.flush();

    font3::FontBBOXCaluclator glyphs;
    formatter.getBaker().draw(&glyphs);
    // The glyph box is in pixels and has to become fractions for inClipSpace.
    drawFrame(font3::rectScreenToUCS(glyphs.box()));
    drawAlignmentArrows(formatter.getFormat(), context.transform);
}

} // namespace swf
