#include "font3/Font.h"

#include "font3/FontLibrary.h"
#include "font3/FontLock.h"
#include "font3/LogChannel.h"
#include "ovs/Log.h"

namespace font3 {

void Font::setData(cstl::RefPtr<RuntimeFontData> const& data) {
    _runtimeData = data;
    _data = data.get();
}

Font* Font::ifMadeFrom(BaseFont& font, FontData const& data) {
    Font* const bitmapFont = font.getTypeId() == rtti::typeId<Font> ? static_cast<Font*>(&font) : nullptr;
    return bitmapFont && bitmapFont->_data == &data ? bitmapFont : nullptr;
}

bool Font::reportUsersOf(FontData const& data, char const* providerName) {
    FontLock const lock;
    bool isUsed = false;
    for (BaseFont& font : FontLibrary::instance()->fonts()) {
        if (ifMadeFrom(font, data)) {
            OVS_LOG_ERROR(logChannel)
                << providerName
                << ": trying to delete fontData, while font instances exists: " << data.getName();
            isUsed = true;
        }
    }
    return isUsed;
}

float Font::getWordSpace() const {
    Glyph const* const space = _data->findGlyph(' ');
    return space ? static_cast<float>(space->width) : getMaxGlyphWidth();
}

BaseGlyph const* Font::getGlyph(uint32_t code) const {
    return _data->findGlyph(code == '\t' ? ' ' : code);
}

float Font::getKerning(BaseGlyph const* previous, uint32_t code) const {
    return previous ? static_cast<float>(static_cast<Glyph const*>(previous)->findKerning(code)) : 0;
}

} // namespace font3
