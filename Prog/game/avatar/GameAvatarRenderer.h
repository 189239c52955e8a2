#pragma once

#include "cstl/Singleton.h"
#include "game/avatar/AvatarPass.h"

namespace avatar {

/// One rendered portrait. Its picture doesn't come back after a stay in the background.
class GameAvatarItem : public cstl::HandleTarget<GameAvatarItem> {
public:
    explicit GameAvatarItem(std::unique_ptr<gfx::rhw::RenderTarget> target) : _target(std::move(target)) {}

    /// It lives as long as the item.
    gfx::tex::Texture* getTexture() const { return _target->getTexture(); }

private:
    std::unique_ptr<gfx::rhw::RenderTarget> _target;
};

/// Renders characters, once each, into textures for the user interface, and owns the results. A start-up step
/// owns it. Main thread only.
class GameAvatarRenderer : public cstl::Singleton<GameAvatarRenderer> {
public:
    /// Draws at once, and leaves the asset's animation at the start of `state`, or of its first state when
    /// that is null. Null when the asset isn't loaded or there can be no such texture.
    GameAvatarItem* create(asset::AssetRef const& asset, gfx::camera::SceneCamera const& camera,
                           uint32_t width, uint32_t height, char const* state, gfx::Color background);

    /// The item lasts until the next `update`, since this frame may still draw it. Anything but a live item
    /// is ignored.
    void destroy(GameAvatarItem const* item);

    /// Once a frame.
    void update() { _pending.clear(); }

private:
    AvatarPass _pass;
    std::vector<std::unique_ptr<GameAvatarItem>> _items;
    std::vector<std::unique_ptr<GameAvatarItem>> _pending;
};

} // namespace avatar
