/*
 * Gets a font from the providers or from the default data, then passes it through `_adopt`, which
 * scales it for the current viewport and links it into `_fonts`. `destroyFont` accepts only fonts
 * on that list, `setViewport` rescales them, and the destructor empties it.
 */
#include "font3/FontLibrary.h"

#include "font3/BaseFontProvider.h"
#include "font3/DefaultFontData.h"
#include "font3/Font.h"
#include "font3/FontLock.h"
#include "font3/LogChannel.h"
#include "gfx/tex/CommonTexture.h"
#include "ovs/Log.h"
#include "rend/FastHUDRenderer.h"

namespace font3 {

FontLibrary::FontLibrary() : _settings(configuration()) {
    if (_settings.buildDefaultFont) {
        // Data that turns out unusable is dropped here, which leaves `_defaultData` null and makes
        // `createDefaultFont` return null.
        auto data = cstl::makeRef<DefaultFontData>(_settings.nativeResolution);
        if (data && data->isUsable()) {
            _defaultData = std::move(data);
        }
    }
}

FontLibrary::~FontLibrary() {
    // `destroyFont` unlinks the font it gets, so each round meets a new first font until none is
    // left.
    while (BaseFont* const font = _fonts.first()) {
        OVS_LOG_WARNING(logChannel) << "Font instance wasn't deleted";
        destroyFont(font);
    }
}

BaseFont* FontLibrary::createFont(char const* name) {
    if (!name) {
        return nullptr;
    }
    for (BaseFontProvider& provider : _providers) {
        if (BaseFont* const font = provider.createFont(name, _settings)) {
            return _adopt(*font);
        }
    }
    OVS_LOG_ERROR(logChannel) << "createFont(): failed because there is no provider to create it: " << name;
    return nullptr;
}

BaseFont* FontLibrary::createDefaultFont() {
    if (!_defaultData) {
        return nullptr;
    }
    Font* const font = mem::create<Font>(_settings.pool, _defaultData);
    if (!font) {
        OVS_LOG_ERROR(logChannel) << "createDefaultFont(): not enough memory";
        return nullptr;
    }
    return _adopt(*font);
}

BaseFont* FontLibrary::_adopt(BaseFont& font) {
    FontLock const lock;
    font.updateScreenScale(_viewport);
    _fonts.push_back(font);
    return &font;
}

bool FontLibrary::destroyFont(BaseFont* font) {
    FontLock const lock;
    if (!font || !_fonts.contains(*font)) {
        return false;
    }
    // Unlinked while the font still exists, so that the list never leads to a destroyed one.
    _fonts.erase(*font);
    mem::destroy(_settings.pool, font);
    return true;
}

void FontLibrary::setViewport(gfx::rhw::Viewport const& viewport) {
    // Only the thread that draws writes it, so that one may compare without the lock.
    if (viewport == _viewport) {
        return;
    }
    // `_adopt` reads `_viewport` under the same lock, so a font made meanwhile gets the new scale
    // either there or in this loop.
    FontLock const lock;
    _viewport = viewport;
    for (BaseFont& font : _fonts) {
        font.updateScreenScale(viewport);
    }
}

} // namespace font3
