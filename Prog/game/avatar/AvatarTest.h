#pragma once

#include "game/avatar/AvatarPass.h"

#include <optional>
#include <string>

namespace avatar::test {

/// A developer's view of how an avatar will look: while it lives, it renders the asset in every frame and
/// shows the picture through the debug drawing. Without its asset or camera it shows nothing. Main thread
/// only.
class AvatarTest : public cstl::HandleTarget<AvatarTest> {
public:
    static constexpr uint32_t side = 256;

    /// The arguments are those of `GameAvatarRenderer::create`, but the size is always `side`.
    AvatarTest(asset::AssetRef const& asset, gfx::camera::SceneCamera const& camera, int width, int height,
               char const* state, gfx::Color const& background);
    AvatarTest(AvatarTest const&) = delete;
    ~AvatarTest();

private:
    void _render(cam::Camera*);

    cstl::WeakPtr<asset::AssetRef const> _asset;
    cstl::WeakPtr<gfx::camera::SceneCamera const> _camera;
    std::optional<std::string> _state;
    gfx::Color _background;
    AvatarPass _pass;
    std::unique_ptr<gfx::rhw::RenderTarget> _target = AvatarPass::createTarget(side, side, 0);
};

} // namespace avatar::test
