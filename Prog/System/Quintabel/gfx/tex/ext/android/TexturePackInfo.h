#pragma once

namespace gfx::tex::ext::android {

/// A texture pack is an archive "/textures.<name>.ga" with the game's textures in one family of formats:
/// "dxt", "etc" or "rgba", in order of preference. UI thread.
class TexturePackInfo {
public:
    /// Mounts each pack that exists at "/Textures/<name>". "/textures" then leads to the first that the
    /// driver can draw, or else to the folder "/Textures". Gives the name of the selected pack, or null.
    static char const* mountPacks();
    static void unmountPacks();
};

} // namespace gfx::tex::ext::android
