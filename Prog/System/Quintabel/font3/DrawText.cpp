#include "font3/DrawText.h"

#include "font3/FontFastHudRenderer.h"
#include "font3/FontLock.h"

#include <algorithm>
#include <type_traits>

namespace font3 {
namespace {

/// Calls `visit(index, code)` for each character.
template <class Char, class Visit>
void forEachCode(Char const* text, int length, Visit visit) {
    auto const limit = length < 0 ? UINT32_MAX : static_cast<uint32_t>(length);
    for (uint32_t index = 0; index < limit && text[index] != 0; ++index) {
        visit(index, static_cast<std::make_unsigned_t<Char>>(text[index]));
    }
}

template <class Char>
void measure(BaseFont const& font, Char const* text, float& width, float& top, float& depth, int length) {
    FontLock const lock;
    width = top = depth = 0;
    BaseGlyph const* glyph = nullptr;
    forEachCode(text, length, [&](uint32_t index, uint32_t code) {
        if (index > 0) {
            width += font.getLetterSpace();
        }
        width += font.getKerning(glyph, code);
        glyph = font.getGlyph(code);
        if (glyph) {
            width += static_cast<float>(glyph->width);
            top = std::max(top, static_cast<float>(glyph->top));
            depth = std::max(depth, static_cast<float>(glyph->depth()));
        } else {
            width += font.getWordSpace();
        }
    });
    width *= font.totalScale();
    top *= font.totalScale();
    depth *= font.totalScale();
}

template <class Char>
void draw(BaseFont const& font, Char const* text, float x, float y, gfx::Argb color, int length,
          FontRenderer* renderer) {
    FontLock const lock(renderer ? FontLock::Layout : FontLock::Drawing);
    float const scale = font.totalScale();
    float const letterSpace = scale * font.getLetterSpace();
    gfx::tex::Texture* const texture = font.getTexture();
    BaseGlyph const* previous = nullptr;
    forEachCode(text, length, [&](uint32_t index, uint32_t code) {
        // Before the lookup, which may reuse the previous glyph.
        float const kerning = font.getKerning(previous, code);
        BaseGlyph const* const glyph = font.getGlyph(code);
        if (glyph) {
            float const width = scale * static_cast<float>(glyph->width);
            x += scale * kerning;
            drawGlyphQuad(texture, *glyph, index, x, y - scale * static_cast<float>(glyph->top), width,
                          scale * static_cast<float>(glyph->height), color, renderer);
            x += width;
        } else {
            x += scale * font.getWordSpace();
        }
        x += letterSpace;
        previous = glyph;
    });
}

} // namespace

void measureText(BaseFont const* font, char const* text, float& width, float& top, float& depth, int length) {
    measure(*font, text, width, top, depth, length);
}

void measureText(BaseFont const* font, utils::Utf16 const* text, float& width, float& top, float& depth,
                 int length) {
    measure(*font, text, width, top, depth, length);
}

void drawText(BaseFont const* font, char const* text, float x, float y, gfx::Argb color, int length,
              FontRenderer* renderer) {
    draw(*font, text, x, y, color, length, renderer);
}

void drawText(BaseFont const* font, utils::Utf16 const* text, float x, float y, gfx::Argb color, int length,
              FontRenderer* renderer) {
    draw(*font, text, x, y, color, length, renderer);
}

void drawGlyphQuad(gfx::tex::Texture* texture, BaseGlyph const& glyph, uint32_t index, float x, float y,
                   float width, float height, gfx::Argb color, FontRenderer* renderer) {
    float const right = x + width;
    float const bottom = y + height;
    GlyphQuad const quad{{{x, y, glyph.u0, glyph.v0},
                          {right, y, glyph.u1, glyph.v0},
                          {right, bottom, glyph.u1, glyph.v1},
                          {x, bottom, glyph.u0, glyph.v1}},
                         color,
                         index,
                         texture};
    (renderer ? *renderer : FontFastHudRenderer::_inst).render(quad);
}

} // namespace font3
