/*
 * Adapts vector font data to the interface through which texts measure and draw. Texture, glyphs
 * and vertical metrics come from the `Font` behind the data, while the spacings are read from the
 * data at each call, so a setter's change also reaches fonts that already exist. The counted
 * reference is the only state here, and it keeps the data alive after the provider has dropped it.
 */
#pragma once

#include "font3/BaseFont.h"
#include "vectorfont/VectorFontData.h"

namespace vectorfont {

/// A vector font as texts see it. A glyph advances by its width, without bearing or kerning.
class Font3Font final : public font3::BaseFont {
public:
    explicit Font3Font(VectorFontData& data) : _data(&data) {}

    VectorFontData const& getData() const { return *_data; }

    rtti::TypeId getTypeId() const override { return rtti::typeId<Font3Font>; }
    font3::NativeResolution const& getNativeResolution() const override { return _data->nativeResolution(); }
    float getWordSpace() const override { return _data->wordSpacePt(); }
    float getLetterSpace() const override { return _data->letterSpacePt(); }
    float getLineSpace() const override { return _data->lineSpacePt(); }
    float getMaxGlyphWidth() const override { return 0; }
    float getAscent() const override { return static_cast<float>(_data->font().getAscent()); }
    float getDescent() const override { return static_cast<float>(_data->font().getDescent()); }
    gfx::tex::Texture* getTexture() const override { return _data->font().getTexture(); }
    // The code is cut to 16 bits, so 0x10041 gives the same glyph as 0x0041.
    font3::BaseGlyph const* getGlyph(uint32_t code) const override {
        return _data->font().getGlyph(static_cast<uint16_t>(code));
    }
    float getKerning(font3::BaseGlyph const*, uint32_t) const override { return 0; }
    uint32_t getGlyphEpoch() const override { return _data->font().getGlyphEpoch(); }

private:
    cstl::RefPtr<VectorFontData> _data;
};

} // namespace vectorfont
