/*
 * Ages the joints before it adds a new one at the point, so that the newest starts with its full
 * life time. Joints keep the width they were added with, while the spacing follows the drawing's
 * present size.
 */
#include "game/ap/trail/DynamicRectTrail.h"

#include "game/ap/ActionPoint.h"

namespace ap::trail {
namespace {

/// Closer anchors would fold the ribbon over itself in a bend.
constexpr float spacingPerHalfWidth = 0.8f;

// Keeps red, green and blue, so that the tail fades out without turning black.
constexpr gfx::Argb withoutAlpha = 0x00FFFFFF;

} // namespace

void DynamicRectTrail::update(float dt) {
    _ageJoints(dt);
    _addNewestJoint(_point->getScreenPos(), getHalfWidth());
}

float DynamicRectTrail::getHalfWidth() const {
    return _point->getDrawingSize() * 0.5f * _scale;
}

// A drawing of size 50 at scale 1 has a half width of 25, which puts the anchors at least 20
// pixels apart.
RibbonTrail::Anchoring DynamicRectTrail::_anchoring() const {
    return {.spacing = getHalfWidth() * spacingPerHalfWidth, .measuresThirdFromSecond = false};
}

// The remaining share of life serves as the texture coordinate, so the texture runs from 1 at the
// head towards 0 at the tail.
input::Ribbon::Joint DynamicRectTrail::_shape(Joint const& joint, bool isTail) const {
    return {.position = joint.pos,
            .halfWidth = joint.width,
            .u = joint.alpha,
            .color = isTail ? _color & withoutAlpha : _color};
}

} // namespace ap::trail
