#pragma once

#include "gfx/Color.h"
#include "rend/FastHUDRenderer.h"

namespace font3 {

/// In pixels of the viewport, unless said otherwise.
struct Rect {
    bool operator==(Rect const&) const = default;
    float width() const { return right - left; }
    float height() const { return bottom - top; }

    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;
};

/// One glyph, placed on the screen.
struct GlyphQuad {
    using Vertex = rend::FastHUDRenderer::Vertex;
    enum Corner { TopLeft, TopRight, BottomRight, BottomLeft, CornerCount };

    /// The smallest box around the corners.
    Rect bounds() const;

    Vertex vertices[CornerCount];
    gfx::Argb color;
    /// The character's position in its text.
    uint32_t index;
    gfx::tex::Texture* texture;
    float depth = 0;
};

/// Whatever takes glyph quads: it may draw, change, measure or keep them.
class FontRenderer {
public:
    virtual void render(GlyphQuad const& quad) = 0;

protected:
    FontRenderer() = default;
    ~FontRenderer() = default;
};

} // namespace font3
