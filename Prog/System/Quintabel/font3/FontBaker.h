#pragma once

#include "cstl/ArrayPooled.h"
#include "font3/FontRenderer.h"

#include <span>

namespace font3 {

/// Records glyph quads once, in the font library's pool, and replays them every frame.
class FontBaker final : public FontRenderer {
public:
    /// For `reset`: whatever room there is.
    static constexpr uint32_t keepCapacity = UINT32_MAX;

    /// Forgets the quads and makes room for `capacity` new ones. Those beyond the room are dropped.
    void reset(uint32_t capacity);
    /// Is added to the index of every quad recorded from now on.
    void setIndexBase(uint32_t base) { _indexBase = base; }
    void render(GlyphQuad const& quad) override;

    /// Hands the quads to `renderer`; null stands for the HUD renderer.
    void draw(FontRenderer* renderer = nullptr);
    /// Where the latest replay landed on the screen, after all affectors; all zero when none of it did.
    Rect const& bounds() const { return _bounds; }

    std::span<GlyphQuad const> quads() const { return _quads; }
    uint32_t capacity() const { return _quads.capacity(); }

private:
    cstl::ArrayPooled<GlyphQuad> _quads;
    uint32_t _indexBase = 0;
    Rect _bounds;
};

} // namespace font3
