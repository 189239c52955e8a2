/*
 * Builds the `DynamicRectTrail` that the base draws, and adds joints to it by hand.
 */
#include "game/ap/trail/TrailTest.h"

#include "game/ap/trail/DynamicRectTrail.h"

namespace ap::trail {
namespace {

constexpr gfx::Color red{1, 0, 0, 1};
constexpr float lifeTime = 1;
constexpr float drawingSize = 10;
constexpr float jointTime = 2;

} // namespace

TrailTest::TrailTest(float scale, char const* texture)
    : TrailTestPoint(makeComponent<DynamicRectTrail>(scale, texture, red, lifeTime), drawingSize) {}

void TrailTest::addPoint(math::Vector2 const& position) {
    // The cast holds because the constructor hands the base a `DynamicRectTrail` or null, and
    // `_trail` is const.
    if (auto* const trail = static_cast<DynamicRectTrail*>(_trail.get())) {
        trail->appendJoint({.pos = position, .time = jointTime, .alpha = 1, .width = trail->getHalfWidth()});
    }
}

} // namespace ap::trail
