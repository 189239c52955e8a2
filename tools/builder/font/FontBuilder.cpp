/*
 * Packs the pictures of glyphs into rows of one texture, and writes that texture along with the
 * font data that refers to it. A glyph gets its place as soon as it is added, and the texture's
 * height follows from the lowest edge so far, so the glyphs must all be in before the data or the
 * files are made. The font file finds its texture by a name that both derive from the font's.
 */
#include "tools/builder/font/FontBuilder.h"

#include "gfx/tex/TextureFiles.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/gfx/TextureBuilder.h"

#include <bit>

namespace builder {
namespace {

constexpr int textureWidth = 512;
constexpr int maxTextureHeight = 2048;
/// Keeps filtering from picking up a neighbour.
constexpr int padding = 2;

// The alpha is zero but the colour is white, so filtering at the edge of a glyph changes only the
// alpha and brings in no dark fringe.
constexpr gfx::Argb white = 0x00FFFFFF;

} // namespace

FontBuilder& FontBuilder::add(Glyph glyph) {
    // A first glyph of 10 by 20 pixels lands at (2, 2) and leaves the pen at 12, so the next one
    // starts at 14. A full row continues below the lowest edge so far, here 22. A glyph wider than
    // 510 doesn't fit even a new row and fails below.
    if (_penX + padding + glyph.width > textureWidth) {
        _penX = 0;
        _rowY = _bottom;
    }
    PackedGlyph const& packed =
        _glyphs.emplace_back(PackedGlyph{std::move(glyph), _penX + padding, _rowY + padding});
    _penX = packed.x + packed.width;
    _bottom = std::max(_bottom, packed.y + packed.height);
    if (_penX > textureWidth || _bottom + padding > maxTextureHeight) {
        fail("the glyphs of the font " + _name + " don't fit into one texture");
    }
    return *this;
}

uint16_t FontBuilder::_textureHeight() const {
    // A lower edge of 300 gives 302 with the padding, and so a height of 512. The limit in add is
    // itself a power of two, so rounding up can't exceed it.
    return std::bit_ceil(static_cast<uint16_t>(_bottom + padding));
}

font3::FontData& FontBuilder::addTo(Image& image) const {
    auto& data = image.add<font3::FontData>();
    // One more than the size, to store the terminating zero as well.
    image.setArray(data.name, std::span(_name.c_str(), _name.size() + 1));
    std::ranges::fill(image.makeArray(data.lookup, font3::FontData::codeCount), font3::FontData::noGlyph);
    data.nativeResolution = nativeResolution;
    data.textureWidth = textureWidth;
    data.textureHeight = _textureHeight();
    data.letterSpace = letterSpace;
    data.lineSpace = lineSpace;

    font3::Glyph* stored = image.makeArray(data.glyphs, _glyphs.size()).data();
    for (PackedGlyph const& glyph : _glyphs) {
        stored->code = glyph.code;
        stored->top = glyph.top;
        stored->x0 = glyph.x;
        stored->x1 = glyph.x + glyph.width;
        stored->y0 = glyph.y;
        stored->y1 = glyph.y + glyph.height;
        if (!glyph.kerning.empty()) {
            image.link(stored->kerning, image.add<cstl::ArrayRuntime<font3::GlyphKerning>>());
            image.setArray(*stored->kerning, glyph.kerning);
        }
        ++stored;
    }
    return data;
}

Bytes FontBuilder::file() const {
    Image image;
    image.linkFile(addTo(image).texture, gfx::tex::texturePath(_textureName()));
    return dataFile(path(), image);
}

void FontBuilder::writeTo(std::string const& folder) const {
    std::vector<gfx::Argb> pixels(size_t{textureWidth} * _textureHeight(), white);
    for (PackedGlyph const& glyph : _glyphs) {
        for (int y = 0; y < glyph.height; ++y) {
            for (int x = 0; x < glyph.width; ++x) {
                // The coverage becomes the alpha: 0x80 gives 0x80FFFFFF.
                gfx::Argb const coverage =
                    glyph.coverage.empty() ? 0xFF : glyph.coverage.at(y * glyph.width + x);
                pixels[(glyph.y + y) * textureWidth + glyph.x + x] = coverage << 24 | white;
            }
        }
    }
    TextureBuilder(_textureName(), Texels::fromArgb(textureWidth, _textureHeight(), pixels)).writeTo(folder);
    writeFile(folder + '/' + path(), file());
}

} // namespace builder
