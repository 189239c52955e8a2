#pragma once

#include "game/avatar/FixedSizeImageCacheData.h"
#include "gfx/tex/CommonTexture.h"

namespace avatar {

struct Rect {
    bool operator==(Rect const&) const = default;

    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;
};

/// Keeps a provider's recent pictures in the cells of one texture, so that any number of them can be drawn in
/// one batch. It forgets them all in the background. Main thread only.
class FixedSizeImageCache final : public gfx::IUnloadableResource {
public:
    static constexpr uint32_t textureSide = 1024;

    /// The cells are taken from `pool`.
    FixedSizeImageCache(std::shared_ptr<FixedSizeImageProvider> provider, mem::PoolPtr const& pool);
    ~FixedSizeImageCache();

    gfx::tex::Texture* getTexture() const { return _texture; }

    /// Where the picture is, or will be, in texture coordinates; half a texel short on each side, so that its
    /// neighbours don't bleed in. All zero when the cache has no cells. Keys count by their first 127 bytes.
    Rect getRect(char const* key);

    int unload() override;
    int reload() override { return 0; }

private:
    crt::ComponentUse<gfx::tex::CommonTexture> _textures;
    gfx::tex::Texture* const _texture;
    uint32_t const _cellWidth;
    uint32_t const _cellHeight;
    /// Null without a texture.
    std::unique_ptr<detail::FixedSizeImageCacheData> _data;
};

} // namespace avatar
