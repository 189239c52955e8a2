#pragma once

#include "font3/FontBBOXCaluclator.h"

namespace font3 {

/// The default glyph renderer, which draws through the HUD renderer. For the thread that draws.
class FontFastHudRenderer final : public FontRenderer {
public:
    static FontFastHudRenderer _inst;

    void render(GlyphQuad const& quad) override;

    /// The box around what has reached the screen since `resetDrawnBounds`; all zero when nothing has.
    Rect const& drawnBounds() const { return _drawn.box(); }
    void resetDrawnBounds() { _drawn = {}; }

private:
    FontBBOXCaluclator _drawn;
};

} // namespace font3
