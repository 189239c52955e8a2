#include "font3/FontData.h"

#include "datacompile/AutoRegister.h"
#include "font3/LogChannel.h"
#include "gfx/tex/Texture.h"
#include "ovs/Log.h"

#include <algorithm>

DATACOMPILE_REGISTER(font3::NativeResolution);
DATACOMPILE_REGISTER(font3::BaseGlyph);
DATACOMPILE_REGISTER(font3::GlyphKerning);
DATACOMPILE_REGISTER(font3::Glyph);
DATACOMPILE_REGISTER(font3::FontData);

namespace font3 {

Glyph::Glyph(datacompile::Input& in) {
    in.relocate(kerning);
    in.record(this);
}

int32_t Glyph::findKerning(uint32_t nextCode) const {
    if (!kerning) {
        return 0;
    }
    auto const wanted = static_cast<int32_t>(nextCode);
    GlyphKerning const* const pair = std::ranges::lower_bound(*kerning, wanted, {}, &GlyphKerning::code);
    return pair != kerning->end() && pair->code == wanted ? pair->amount : 0;
}

FontData::FontData(datacompile::Input& in) : name(in), glyphs(in), texture(in) {
    in.relocateArray(lookup, codeCount);
    in.record(this);
}

FontData::FontData()
    : lookup(nullptr),
      maxTop(0),
      maxDepth(0),
      maxWidth(0),
      nativeResolution{},
      textureWidth(0),
      textureHeight(0),
      letterSpace(0),
      lineSpace(0) {}

std::string_view FontData::getName() const {
    return {name.begin(), std::ranges::find(name, '\0')};
}

Glyph const* FontData::findGlyph(uint32_t code) const {
    uint16_t const index = code < codeCount && !glyphs.empty() ? lookup[code] : noGlyph;
    return index != noGlyph && index < glyphs.size() ? &glyphs[index] : nullptr;
}

gfx::tex::Texture* FontData::getTexture() const {
    return texture.getChecked();
}

bool FontData::prepare() {
    _measureGlyphs();
    if (gfx::tex::Texture const* const loadedTexture = getTexture()) {
        _mapGlyphsTo(*loadedTexture);
    }
    for (Glyph const& glyph : glyphs) {
        // Thousands of glyphs may share one large table.
        if (glyph.kerning && !std::ranges::is_sorted(*glyph.kerning, {}, &GlyphKerning::code)) {
            std::ranges::stable_sort(*glyph.kerning, {}, &GlyphKerning::code);
        }
    }
    return _buildLookup();
}

void FontData::_measureGlyphs() {
    maxTop = maxDepth = maxWidth = 0;
    for (Glyph& glyph : glyphs) {
        glyph.width = static_cast<uint32_t>(glyph.x1) - static_cast<uint32_t>(glyph.x0);
        glyph.height = static_cast<uint32_t>(glyph.y1) - static_cast<uint32_t>(glyph.y0);
        maxTop = std::max(maxTop, glyph.top);
        maxDepth = std::max(maxDepth, glyph.depth());
        maxWidth = std::max(maxWidth, static_cast<int32_t>(glyph.width));
    }
}

void FontData::_mapGlyphsTo(gfx::tex::Texture const& loadedTexture) {
    if (textureWidth == 0 || textureHeight == 0) {
        OVS_LOG_WARNING(logChannel) << "No information about original texture width/height "
                                       "(this may cause wrong glyph uv coordinates): "
                                    << getName();
        textureWidth = textureWidth != 0 ? textureWidth : loadedTexture.getWidth();
        textureHeight = textureHeight != 0 ? textureHeight : loadedTexture.getHeight();
    }
    auto const fraction = [](int32_t texels, uint32_t side) {
        return static_cast<float>(texels) / static_cast<float>(side);
    };
    for (Glyph& glyph : glyphs) {
        glyph.u0 = fraction(glyph.x0, textureWidth);
        glyph.u1 = fraction(glyph.x1, textureWidth);
        glyph.v0 = fraction(glyph.y0, textureHeight);
        glyph.v1 = fraction(glyph.y1, textureHeight);
    }
}

bool FontData::_buildLookup() {
    if (glyphs.size() > maxGlyphs) {
        OVS_LOG_ERROR(logChannel) << "Can't handle fonts with more than" << maxGlyphs << "symbols inside";
        return false;
    }
    for (uint16_t index = 0; index < glyphs.size(); ++index) {
        uint32_t const code = glyphs[index].code;
        if (code >= codeCount) {
            OVS_LOG_ERROR(logChannel) << "Can't build lookup table for unicode character with code " << code
                                      << ", maximum supported code is " << codeCount;
            return false;
        }
        lookup[code] = index;
    }
    return true;
}

} // namespace font3
