#pragma once

#include "asset/AssetRef.h"
#include "gfx/RenderQueue.h"
#include "gfx/rhw/RenderTarget.h"
#include "light/LightContext.h"

namespace avatar {

/// Draws one asset, by its own lights, into a target of its own. Main thread only.
class AvatarPass {
public:
    /// A transparent texture to draw into, with these further flags; null when there can be none.
    static std::unique_ptr<gfx::rhw::RenderTarget> createTarget(uint32_t width, uint32_t height,
                                                                uint32_t flags);

    /// Starts the asset's animation anew, in `state` unless that is null, and applies its first pose. Null
    /// when the asset isn't loaded. Animation listeners run meanwhile, and may destroy anything.
    static asset::AssetRoot const* pose(asset::AssetRef const& asset, char const* state);

    /// Shows what lies within ten units of the camera. An orthographic view has the shape of the screen, not
    /// of the target. False when it can't draw.
    bool draw(asset::AssetRoot const& asset, gfx::camera::SceneCamera const& sceneCamera,
              gfx::rhw::RenderTarget& target, gfx::Color const& background);

private:
    static constexpr uint32_t transparentGroups = 4;
    static constexpr uint32_t itemsPerGroup = 1024;

    void _enqueue(mesh::Mesh const& mesh);

    light::LightContext _lights;
    gfx::RenderQueue _queue{transparentGroups, itemsPerGroup};
};

} // namespace avatar
