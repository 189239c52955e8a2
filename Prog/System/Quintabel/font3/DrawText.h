#pragma once

#include "font3/BaseFont.h"
#include "font3/FontRenderer.h"
#include "str/Utf.h"

// One line of text without any layout. An 8-bit text is taken byte by byte, each as a code from 0 to 255. A
// text ends at its terminator, or after `length` characters unless that is negative. A null `renderer` stands
// for the HUD renderer.
namespace font3 {

/// The line's advance, and how far its glyphs reach above and below the baseline, in pixels.
void measureText(BaseFont const* font, char const* text, float& width, float& top, float& depth,
                 int length = -1);
void measureText(BaseFont const* font, utils::Utf16 const* text, float& width, float& top, float& depth,
                 int length = -1);

/// `x` is where the pen starts and `y` is the baseline, in pixels.
void drawText(BaseFont const* font, char const* text, float x, float y, gfx::Argb color, int length = -1,
              FontRenderer* renderer = nullptr);
void drawText(BaseFont const* font, utils::Utf16 const* text, float x, float y, gfx::Argb color,
              int length = -1, FontRenderer* renderer = nullptr);

/// Shows the glyph's part of the texture in a rectangle of pixels. `index` is its position in its text.
void drawGlyphQuad(gfx::tex::Texture* texture, BaseGlyph const& glyph, uint32_t index, float x, float y,
                   float width, float height, gfx::Argb color, FontRenderer* renderer = nullptr);

} // namespace font3
