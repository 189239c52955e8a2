#pragma once

#include "font3/FontRenderer.h"

namespace font3 {

/// Measures the box around the quads that it is given, and draws nothing.
class FontBBOXCaluclator final : public FontRenderer {
public:
    void render(GlyphQuad const& quad) override;

    bool hasPoint() const { return _hasPoint; }
    /// All zero before the first quad.
    Rect const& box() const { return _box; }

private:
    bool _hasPoint = false;
    Rect _box;
};

} // namespace font3
