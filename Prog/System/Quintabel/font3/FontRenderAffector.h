#pragma once

#include "cstl/ArrayPooled.h"
#include "font3/FontRenderer.h"

namespace font3 {

/// A link in a chain of glyph renderers, which changes or drops quads on their way to the next.
class FontRenderAffector : public FontRenderer {
public:
    enum class Mode { Drop, Affect, Pass };

    void render(GlyphQuad const& quad) final;

    virtual Mode getMode(GlyphQuad const& quad) const = 0;
    virtual void affect(GlyphQuad& quad) = 0;

protected:
    /// `next` must outlive the affector.
    explicit FontRenderAffector(FontRenderer& next) : _next(next) {}
    ~FontRenderAffector() = default;

private:
    FontRenderer& _next;
};

/// Moves quads by a number of pixels, and to a depth.
class FontTranslationRenderAffector final : public FontRenderAffector {
public:
    explicit FontTranslationRenderAffector(FontRenderer& next) : FontRenderAffector(next) {}

    Mode getMode(GlyphQuad const&) const override {
        return x != 0 || y != 0 || depth != 0 ? Mode::Affect : Mode::Pass;
    }
    void affect(GlyphQuad& quad) override;

    float x = 0;
    float y = 0;
    float depth = 0;
};

/// Trims upright quads to a box, and their texture coordinates with them.
class FontClipRenderAffector final : public FontRenderAffector {
public:
    FontClipRenderAffector(FontRenderer& next, Rect const& box) : FontRenderAffector(next), box(box) {}

    Mode getMode(GlyphQuad const& quad) const override;
    void affect(GlyphQuad& quad) override;

    Rect box;
};

/// Base of the affectors that give quads a colour.
class FontColorRenderAffectorBase : public FontRenderAffector {
public:
    gfx::Argb color = gfx::opaqueBlack;

protected:
    using FontRenderAffector::FontRenderAffector;
    ~FontColorRenderAffectorBase() = default;
};

/// Colours quads by their position in the text.
class FontCustomRecolorRenderAffector final : public FontColorRenderAffectorBase {
public:
    /// The colour of the characters after `charIndex`.
    struct Entry {
        uint32_t charIndex;
        gfx::Argb color;
    };

    explicit FontCustomRecolorRenderAffector(FontRenderer& next) : FontColorRenderAffectorBase(next) {}

    Mode getMode(GlyphQuad const&) const override { return Mode::Affect; }
    void affect(GlyphQuad& quad) override;

    /// In ascending order. Characters up to the first entry get `color`.
    cstl::ArrayPooled<Entry> table;

private:
    /// How many entries the latest quad had passed; quads mostly come in order.
    uint32_t _passed = 0;
};

} // namespace font3
