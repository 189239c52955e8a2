/*
 * Draws an asset once into a texture of its own and keeps the owning pointer, while the caller
 * gets a raw one.
 */
#include "game/avatar/GameAvatarRenderer.h"

#include <algorithm>

namespace avatar {

GameAvatarItem* GameAvatarRenderer::create(asset::AssetRef const& asset,
                                           gfx::camera::SceneCamera const& camera, uint32_t width,
                                           uint32_t height, char const* state, gfx::Color background) {
    auto target = AvatarPass::createTarget(width, height, gfx::rhw::RenderTarget::NotRebuilt);
    if (!target) {
        return nullptr;
    }
    // The camera is looked at again after the pose, so one that goes away in the meantime ends in
    // null and not in a dangling reference.
    cstl::WeakPtr const watchedCamera(&camera);
    asset::AssetRoot const* const root = AvatarPass::pose(asset, state);
    if (!root || !watchedCamera || !_pass.draw(*root, camera, *target, background)) {
        return nullptr;
    }
    return _items.emplace_back(std::make_unique<GameAvatarItem>(std::move(target))).get();
}

void GameAvatarRenderer::destroy(GameAvatarItem const* item) {
    auto const found = std::ranges::find(_items, item, &std::unique_ptr<GameAvatarItem>::get);
    if (found != _items.end()) {
        // Moved out before the erase, which would otherwise destroy the texture along with the
        // item.
        _pending.push_back(std::move(*found));
        _items.erase(found);
    }
}

} // namespace avatar
