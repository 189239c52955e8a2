/*
 * Hands out a fixed set of textures by name. A known name only renews its icon's `lastUse`; a new
 * one takes an icon over, greys it and asks the loader for the picture.
 */
#include "game/avatar/FacebookAvatarRenderer.h"

#include "game/avatar/FacebookAvatarProvider.h"
#include "gfx/tex/ios/Texture.h"

#include <algorithm>

namespace avatar {

FacebookAvatarRenderer::FacebookAvatarRenderer(uint32_t count, uint32_t width, uint32_t height)
    : _grey(width * height, placeholderGrey), _loader(std::make_shared<FacebookAvatarProvider>()) {
    for (uint32_t index = 0; index < count; ++index) {
        // A texture that can't be made is left out, so there may be fewer icons than `count`.
        if (auto* const texture =
                _textures->createTextureFromData(width, height, _grey.data(), "avatar_icon")) {
            _icons.push_back({texture});
        }
    }
    gfx::ResourceUnloader::addResource(this);
    _loader.start();
}

FacebookAvatarRenderer::~FacebookAvatarRenderer() {
    gfx::ResourceUnloader::removeResource(this);
    for (Icon const& icon : _icons) {
        _textures->destroyTexture(icon.texture);
    }
}

gfx::tex::Texture* FacebookAvatarRenderer::loadTexture(char const* name) {
    if (!name || _icons.empty()) {
        return nullptr;
    }
    auto icon = std::ranges::find_if(_icons, [&](Icon const& each) { return each.name == name; });
    if (icon == _icons.end()) {
        // Icons not yet used have 0, which is below every count given out, so they go first. After
        // uses 3, 1 and 2, the icon with 1 is taken.
        icon = std::ranges::min_element(_icons, {}, &Icon::lastUse);
        icon->name = name;
        // The upload exchanges red and blue in place, which leaves grey as it is.
        gfx::tex::ios::Texture::updateRegion(icon->texture, 0, 0, icon->texture->getWidth(),
                                             icon->texture->getHeight(), _grey.data());
        _loader.request(icon->texture, name);
    }
    icon->lastUse = ++_useCount;
    return icon->texture;
}

int FacebookAvatarRenderer::reload() {
    for (Icon const& icon : _icons) {
        // An icon without a name has no picture to ask for.
        if (icon.name) {
            _loader.request(icon.texture, icon.name->c_str());
        }
    }
    return 0;
}

} // namespace avatar
