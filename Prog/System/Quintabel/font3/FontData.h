#pragma once

#include "cstl/ArrayRuntime.h"
#include "datamng/ExtPtr.h"
#include "font3/BaseGlyph.h"
#include "font3/NativeResolution.h"

#include <string_view>

namespace gfx::tex {
class Texture;
}

namespace font3 {

struct GlyphKerning {
    /// Of the character that follows.
    int32_t code;
    /// Pixels added between the two.
    int32_t amount;
};
IMAGE_LAYOUT(GlyphKerning, 8, (amount, 4));

/// A glyph of a bitmap font. Its size and texture coordinates are worked out from its rectangle at load time.
struct Glyph : BaseGlyph {
    Glyph() : BaseGlyph{}, code(UINT32_MAX), x0(0), x1(0), y0(0), y1(0), kerning(nullptr) {}
    explicit Glyph(datacompile::Input& in);

    /// The pixels to add before the character `nextCode`.
    int32_t findKerning(uint32_t nextCode) const;

    uint32_t code;
    /// In texels; the right and bottom edges are exclusive.
    int32_t x0, x1, y0, y1;
    /// May be null. Sorted by code at load time.
    cstl::ArrayRuntime<GlyphKerning>* kerning;
};
IMAGE_LAYOUT(Glyph, 52, (code, 28), (x0, 32), (x1, 36), (y0, 40), (y1, 44), (kerning, 48));

/// A bitmap font as it is stored: the root of a ".fnt" file. Read-only once it is loaded.
struct FontData {
    static constexpr uint32_t codeCount = 65536;
    static constexpr uint16_t noGlyph = 0xFFFF;
    static constexpr uint32_t maxGlyphs = 65534;

    explicit FontData(datacompile::Input& in);

    std::string_view getName() const;
    /// Null when there is none for the code.
    Glyph const* findGlyph(uint32_t code) const;
    /// Null while the reference doesn't lead to a loaded texture.
    gfx::tex::Texture* getTexture() const;

    /// Works out the glyphs' metrics and coordinates, the maxima and the lookup table. False, with an error
    /// logged, when the table could not be completed; the glyphs entered so far are still found.
    bool prepare();

    /// Image hook.
    void _PostCreator() { prepare(); }

    /// With its terminator.
    cstl::ArrayRuntime<char> name;
    cstl::ArrayRuntime<Glyph> glyphs;
    /// A glyph index for each of `codeCount` codes.
    uint16_t* lookup;
    int32_t maxTop;
    int32_t maxDepth;
    int32_t maxWidth;
    datamng::ExtPtr<gfx::tex::Texture> texture;
    NativeResolution nativeResolution;
    /// The size that the glyphs' rectangles refer to; 0 for that of the loaded texture.
    uint32_t textureWidth;
    uint32_t textureHeight;
    int32_t letterSpace;
    int32_t lineSpace;

protected:
    /// All zero.
    FontData();

private:
    void _measureGlyphs();
    void _mapGlyphsTo(gfx::tex::Texture const& loadedTexture);
    bool _buildLookup();
};
IMAGE_LAYOUT(FontData, 60, (glyphs, 8), (lookup, 16), (maxTop, 20), (maxDepth, 24), (maxWidth, 28),
             (texture, 32), (nativeResolution, 36), (textureWidth, 44), (textureHeight, 48),
             (letterSpace, 52), (lineSpace, 56));

} // namespace font3
