#pragma once

#include "cstl/Singleton.h"
#include "game/avatar/IconLoader.h"
#include "gfx/tex/CommonTexture.h"

#include <optional>

namespace avatar {

/// A fixed set of icon textures for the social network's profile pictures. A start-up step owns it. Main
/// thread only.
class FacebookAvatarRenderer final : public cstl::Singleton<FacebookAvatarRenderer>,
                                     public gfx::IUnloadableResource {
public:
    static constexpr gfx::Argb placeholderGrey = 0xFFA9A9A9;

    /// The size is that of the pictures.
    FacebookAvatarRenderer(uint32_t count, uint32_t width, uint32_t height);
    ~FacebookAvatarRenderer();

    /// The icon of that name. A new name takes over the icon that was asked for least recently, which is grey
    /// until the picture arrives. Null for a null name, and without icons.
    gfx::tex::Texture* loadTexture(char const* name);

    int unload() override { return 0; }
    /// Asks for all pictures again.
    int reload() override;

private:
    struct Icon {
        gfx::tex::Texture* texture;
        /// Nothing until it is first used.
        std::optional<std::string> name = {};
        uint64_t lastUse = 0;
    };

    crt::ComponentUse<gfx::tex::CommonTexture> _textures;
    /// What the icons are made from, and rebuilt from after the background.
    std::vector<gfx::Argb> _grey;
    std::vector<Icon> _icons;
    uint64_t _useCount = 0;
    IconLoader _loader;
};

} // namespace avatar
