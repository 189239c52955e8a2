#include "font3/DefaultFontData.h"

#include "font3/StrokeGlyphs.h"
#include "gfx/tex/CommonTexture.h"

namespace font3 {
namespace {

constexpr char const* fontName = "DefaultFont";
constexpr char firstCharacter = ' ';
constexpr int glyphCount = 95;

constexpr int textureSide = 256;
constexpr int columns = 16;
constexpr int cellWidth = 16;
constexpr int cellHeight = 28;
/// Left and right of a glyph.
constexpr int cellMargin = 2;
constexpr int baseline = 26;
/// The glyphs' blank edges overlap.
constexpr int letterOverlap = 2;

void placeGlyph(Glyph& glyph, int index) {
    glyph.code = static_cast<uint32_t>(firstCharacter + index);
    glyph.x0 = index % columns * cellWidth + cellMargin;
    glyph.x1 = glyph.x0 + cellWidth - 2 * cellMargin;
    glyph.y0 = index / columns * cellHeight;
    glyph.y1 = glyph.y0 + cellHeight;
    glyph.top = baseline;
}

void paintGlyph(Glyph const& glyph, std::vector<gfx::Argb>& texels) {
    for (int y = glyph.y0; y < glyph.y1; ++y) {
        for (int x = glyph.x0; x < glyph.x1; ++x) {
            float const coverage =
                strokeGlyphCoverage(static_cast<char>(glyph.code), x - glyph.x0, y - glyph.y0);
            texels[y * textureSide + x] = gfx::Color{1, 1, 1, coverage}.toArgb();
        }
    }
}

} // namespace

DefaultFontData::DefaultFontData(NativeResolution const& resolution)
    : RuntimeFontData(fontName, glyphCount),
      _texels(textureSide * textureSide, gfx::Color{1, 1, 1, 0}.toArgb()) {
    if (!isComplete()) {
        return;
    }
    nativeResolution = resolution;
    letterSpace = -letterOverlap;
    textureWidth = textureHeight = textureSide;
    for (int index = 0; index < glyphCount; ++index) {
        placeGlyph(glyphs[index], index);
        paintGlyph(glyphs[index], _texels);
    }
    _texture = gfx::tex::CommonTexture::instance()->createTextureFromData(textureSide, textureSide,
                                                                          _texels.data(), fontName);
    texture.setPointer(_texture);
    _isUsable = _texture && prepare();
}

DefaultFontData::~DefaultFontData() {
    gfx::tex::CommonTexture::instance()->destroyTexture(_texture);
}

} // namespace font3
