#include "game/ap/trail/ZTrail.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/drawing/ScaleFlashDrawing.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/cam/GameCamera.h"

namespace ap::trail {
namespace {

/// What each unit of the drawing's depth beyond 1 adds to the depth factor.
constexpr float factorPerDepth = 0.15f;

/// Shows pixels at depth 1 as they are, and divides all others by their depth.
math::Matrix44 pixelPerspective(float zNear, float zFar) {
    math::Vector2 const size = viewportSize();
    float const range = zNear != zFar ? zFar / (zNear - zFar) : 0;
    return {{{-2 / size.x, 0, 0, 0}, {0, -2 / size.y, 0, 0}, {0, 0, range, -1}, {-1, 1, zNear * range, 0}}};
}

} // namespace

ZTrail::ZTrail(float scale, char const* texture, gfx::Color const& color, float fadeStartZ, float fadeEndZ,
               float lifeTime)
    : RibbonTrail(scale, texture, color, lifeTime), _fade{fadeStartZ, fadeEndZ} {
    // Scripts already run before the game camera has started.
    cam::GameCamera* const game = cam::GameCamera::instance();
    float const zFar = (game ? *game->getCamera() : _ribbon.camera()).getFar();
    _ribbon.camera().setCustomProjection(pixelPerspective(fadeStartZ, zFar));
}

void ZTrail::update(float dt) {
    _ageJoints(dt);
    if (auto const* const flying = drawing::ScaleFlashDrawing::of(_point->getDrawing())) {
        float const factor = 1 + factorPerDepth * (flying->getDepth() - 1);
        _addNewestJoint(math::lerp(viewportSize() / 2, _point->getScreenPos(), factor), factor);
    }
}

input::Ribbon::Joint ZTrail::_shape(Joint const& joint, bool) const {
    float const factor = joint.width;
    return {.position = joint.pos,
            .halfWidth = _scale * (1 - _fade.rampAt(factor)),
            .u = joint.alpha,
            .color = _color,
            .z = factor};
}

} // namespace ap::trail
