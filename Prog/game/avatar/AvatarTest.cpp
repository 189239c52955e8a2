/*
 * Poses and draws the asset on every render event, then puts the target's texture on the screen as
 * a rectangle. Asset and camera are held weakly, so either may go while this object lives.
 */
#include "game/avatar/AvatarTest.h"

#include "game/gm/FrameEvents.h"
#include "gmd/Manager.h"
#include "gmd/ScreenPrimitives.h"

namespace avatar::test {
namespace {

/// In fractions of the viewport.
constexpr math::Vector2 topLeft = {0.2f, 0.2f};
constexpr math::Vector2 bottomRight = {0.4f, 0.4f};

} // namespace

AvatarTest::AvatarTest(asset::AssetRef const& asset, gfx::camera::SceneCamera const& camera, int, int,
                       char const* state, gfx::Color const& background)
    : _asset(&asset), _camera(&camera), _background(background) {
    if (state) {
        _state = state;
    }
    if (auto* const event = gm::RenderEvent::instance()) {
        event->connect(this, &AvatarTest::_render);
    }
}

AvatarTest::~AvatarTest() {
    if (auto* const event = gm::RenderEvent::instance()) {
        event->disconnect(this, &AvatarTest::_render);
    }
}

void AvatarTest::_render(cam::Camera*) {
    if (!_asset || !_target) {
        return;
    }
    // Listeners that run during `pose` may destroy this object, so `self` is tested before any
    // member is touched again. The camera may go in the same way, and is therefore tested only
    // after posing.
    cstl::WeakPtr const self(this);
    asset::AssetRoot const* const root = AvatarPass::pose(*_asset.get(), _state ? _state->c_str() : nullptr);
    if (!self || !root || !_camera || !_pass.draw(*root, *_camera.get(), *_target, _background)) {
        return;
    }
    if (gmd::Manager* const drawing = gmd::Manager::instance()) {
        drawing->put(
            gmd::TexturedRect::create()->from(topLeft)->to(bottomRight)->texture(_target->getTexture()));
    }
}

} // namespace avatar::test
