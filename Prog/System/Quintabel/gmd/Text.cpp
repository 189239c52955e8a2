/*
 * Lays out and draws text in a box on the screen, with a formatter that works in pixels while
 * callers give and get unit coordinates. The setters that touch the layout do so under the draw
 * lock and reach the formatter through `_layout`, as do `draw` and the measuring of width and
 * height, so that it uses the font that is there now. The colour is handed over only when the text
 * is drawn.
 */
#include "gmd/Text.h"

#include "font3/FontLock.h"
#include "gmd/CreateFont.h"
#include "gmd/ScreenShapes.h"
#include "gprj/Language.h"
#include "math/R3d.h"
#include "rend/FastHUDRenderer.h"

namespace gmd {
namespace {

constexpr font3::Rect noBox;

/// Pixels as they are, when there is no viewport to relate them to.
float shareOf(float pixels, float viewportSide) {
    return viewportSide != 0 ? pixels / viewportSide : pixels;
}

} // namespace

Text::Text(char const* initialText)
    : _formatter(nullptr, nullptr, {.hAlign = font3::AlignCenter, .vAlign = font3::AlignCenter}) {
    font(nullptr);
    text(initialText);
}

Text::Text(DummyTag) : _formatter(nullptr, nullptr, {.wrap = true}, &noBox) {
    font(nullptr);
}

// The library may stop and take the font along, so the formatter's own pointer could be stale.
// Setting it anew before each use makes it null in that case.
font3::TextFormatter& Text::_layout() {
    _formatter.setFont(_font.get());
    return _formatter;
}

Text* Text::text(char const* text) {
    // The size is passed in bytes, not in characters.
    utils::Utf16 buffer[textCapacity];
    return textw(gprj::helpers::convertCharToWChar(text, buffer, sizeof buffer));
}

Text* Text::textw(utils::Utf16 const* text) {
    DrawLock const lock;
    _layout().setText(text);
    return this;
}

Text* Text::font(char const* name) {
    // Keeps the present default font, along with its scale. If the library has taken it, a new one
    // is made.
    if (!name && _hasDefaultFont && _font.get()) {
        return this;
    }
    if (font3::BaseFont* const font = createFont(name, "Text")) {
        DrawLock const lock;
        // The formatter gets the new font first, since `reset` destroys the old one.
        _layout().setFont(font);
        _font.reset(font);
        _hasDefaultFont = !name;
    }
    return this;
}

Text* Text::scale(float scale) {
    DrawLock const lock;
    // The scale belongs to the font: without one the call does nothing, and a font set later
    // doesn't inherit it.
    if (font3::BaseFont* const font = _font.get()) {
        font->setUserScale(scale);
        _layout().reformatIfStale();
    }
    return this;
}

Text* Text::align(int horizontal, int vertical) {
    DrawLock const lock;
    // Changes a copy, so that the other settings, such as `wrap`, stay.
    font3::TextFormat format = _formatter.getFormat();
    format.hAlign = static_cast<uint32_t>(horizontal);
    format.vAlign = static_cast<uint32_t>(vertical);
    _layout().setFormat(format);
    return this;
}

Text* Text::wrap(bool wraps) {
    DrawLock const lock;
    font3::TextFormat format = _formatter.getFormat();
    format.wrap = wraps;
    _layout().setFormat(format);
    return this;
}

Text* Text::rect(float x1, float y1, float x2, float y2) {
    DrawLock const lock;
    _layout().setRect(font3::rectUCSToScreen({x1, y1, x2, y2}));
    return this;
}

Text* Text::border(bool hasBorder) {
    return detail::store<Text>(this, _hasBorder, hasBorder);
}

float Text::getWidth() {
    DrawLock const lock;
    _layout().reformatIfStale();
    float widest = 0;
    for (font3::TextLine const& line : _formatter.getLines()) {
        widest = std::max(widest, line.width);
    }
    return shareOf(widest, viewportSize().x);
}

float Text::getHeight() {
    DrawLock const lock;
    font3::BaseFont const* const font = _font.get();
    if (!font) {
        return 0;
    }
    font3::FontLock const fontLock;
    _layout().reformatIfStale();
    // One line's full height, then the distance from the first line to the last: a height of 20
    // and offsets of 0, 24 and 48 give 68.
    float height = font->totalScale() * (font->getAscent() + font->getDescent() + font->getLineSpace());
    if (auto const lineCount = static_cast<uint32_t>(_formatter.getLines().size()); lineCount > 1) {
        height += _formatter.lineOffsetY(lineCount - 1) - _formatter.lineOffsetY(0);
    }
    return shareOf(height, viewportSize().y);
}

void Text::getRectR3d(r3dRECT* box) const {
    if (box) {
        font3::Rect const rect = font3::rectScreenToUCS(_formatter.getRect());
        *box = {rect.left, rect.top, rect.right, rect.bottom};
    }
}

void Text::draw(cam::Camera*) {
    _formatter.setColor(_color);
    _layout().draw();
    if (_hasBorder) {
        font3::Rect const box = font3::rectScreenToUCS(_formatter.getRect());
        drawUcsRectangle({box.left, box.top}, {box.right, box.bottom}, _color);
        rend::FastHUDRenderer::instance()->flush();
    }
}

} // namespace gmd
