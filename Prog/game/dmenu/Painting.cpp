/*
 * Menu items measure and paint themselves with these helpers, on rectangles and text placed in
 * screen pixels. MenuFont settles on one font in its constructor, and its other methods go through
 * that pointer; without a font they answer 0 or the given y and draw nothing, so callers need no
 * check.
 */
#include "game/dmenu/Painting.h"

#include "font3/DrawText.h"
#include "font3/FontLibrary.h"
#include "gfx/rhw/Device.h"
#include "rend/FastHUDRenderer.h"

#include <cstdarg>
#include <cstdio>

namespace dmenu {

math::Vector2 getScreenSize() {
    auto const& display = gfx::rhw::Device::instance()->getParameters();
    return {static_cast<float>(display.width), static_cast<float>(display.height)};
}

void fillRect(math::Vector2 corner, math::Vector2 size, gfx::Argb color) {
    constexpr float inFrontOfEverything = -1;
    float const right = corner.x + size.x;
    float const bottom = corner.y + size.y;
    // The corners go round the rectangle in order, so as a fan they make two triangles that share
    // the diagonal from first to third.
    rend::FastHUDRenderer::Vertex const fan[] = {
        {corner.x, corner.y, 0, 0}, {right, corner.y, 0, 0}, {right, bottom, 0, 0}, {corner.x, bottom, 0, 0}};
    rend::FastHUDRenderer::instance()->drawScreenTriangles(fan, std::size(fan), color, nullptr,
                                                           inFrontOfEverything);
}

MenuText formatText(char const* format, ...) {
    MenuText text;
    va_list arguments;
    va_start(arguments, format);
    // The size counts the terminating zero, so up to maxLength() characters are kept and the rest
    // is cut.
    std::vsnprintf(text.data(), MenuText::maxLength() + 1, format, arguments);
    va_end(arguments);
    return text;
}

MenuFont::MenuFont(font3::BaseFont* font, float defaultScale) {
    if (!font && font3::FontLibrary::isInited()) {
        font = font3::FontLibrary::instance()->createDefaultFont();
        // _defaultFont owns the created font, while _font only refers to it. A borrowed font never
        // gets here, so it keeps its own scale.
        _defaultFont.reset(font);
        if (font) {
            font->setUserScale(defaultScale);
        }
    }
    _font = font;
}

float MenuFont::getWidth(char const* text) const {
    float width = 0;
    float top = 0;
    float depth = 0;
    if (_font) {
        font3::measureText(_font.get(), text, width, top, depth);
    }
    return width;
}

float MenuFont::getLineHeight() const {
    return _font ? _font->totalScale() * (_font->getAscent() + _font->getDescent()) : 0;
}

float MenuFont::getBaseline(float y) const {
    // Centres the line on y, which grows downwards. With scale 0.5, ascent 30 and descent 10 the
    // line is 20 high; for y = 100 the baseline is 100 + 10 - 5 = 105, and the text reaches from
    // 90 to 110.
    return _font ? y + getLineHeight() / 2 - _font->totalScale() * _font->getDescent() : y;
}

void MenuFont::draw(char const* text, float x, float baseline, gfx::Argb color) const {
    if (_font) {
        font3::drawText(_font.get(), text, x, baseline, color);
    }
}

} // namespace dmenu
