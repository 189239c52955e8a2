#pragma once

#include "cstl/RefPtr.h"
#include "font3/BaseFont.h"
#include "font3/RuntimeFontData.h"

namespace font3 {

/// A bitmap font. It keeps its data alive, unless that is borrowed.
class Font final : public BaseFont {
public:
    /// `file` must be loaded and checked.
    explicit Font(datamng::ExtPtr<FontData> const& file) : _data(file.get()), _file(file) {}
    explicit Font(cstl::RefPtr<RuntimeFontData> const& data) { setData(data); }
    /// Before borrowed data goes, its owner gives the font a copy through `setData`.
    explicit Font(FontData const& borrowed) : _data(&borrowed) {}

    FontData const& getData() const { return *_data; }
    void setData(cstl::RefPtr<RuntimeFontData> const& data);

    /// `font` as a bitmap font over `data`, or null when it is any other.
    static Font* ifMadeFrom(BaseFont& font, FontData const& data);
    /// For a provider that is about to drop `data`: logs an error for each font that is made from it, and
    /// tells whether there is any.
    static bool reportUsersOf(FontData const& data, char const* providerName);

    rtti::TypeId getTypeId() const override { return rtti::typeId<Font>; }
    NativeResolution const& getNativeResolution() const override { return _data->nativeResolution; }
    float getWordSpace() const override;
    float getLetterSpace() const override { return static_cast<float>(_data->letterSpace); }
    float getLineSpace() const override { return static_cast<float>(_data->lineSpace); }
    float getMaxGlyphWidth() const override { return static_cast<float>(_data->maxWidth); }
    float getAscent() const override { return static_cast<float>(_data->maxTop); }
    float getDescent() const override { return static_cast<float>(_data->maxDepth); }
    gfx::tex::Texture* getTexture() const override { return _data->getTexture(); }
    BaseGlyph const* getGlyph(uint32_t code) const override;
    float getKerning(BaseGlyph const* previous, uint32_t code) const override;

private:
    FontData const* _data;
    datamng::ExtPtr<FontData> _file;
    cstl::RefPtr<RuntimeFontData> _runtimeData;
};

} // namespace font3
