/*
 * Builds the `ZTrail` that the base draws, and adds joints to it by hand.
 */
#include "game/ap/trail/ZTrailTest.h"

#include "game/ap/trail/ZTrail.h"

namespace ap::trail {
namespace {

constexpr gfx::Color white{1, 1, 1, 1};
constexpr float fadeStartZ = 1;
constexpr float fadeEndZ = 4;
constexpr float lifeTime = 1;
constexpr float drawingSize = 30;
constexpr float jointTime = 20000;

} // namespace

ZTrailTest::ZTrailTest(float scale, char const* texture)
    : TrailTestPoint(makeComponent<ZTrail>(scale, texture, white, fadeStartZ, fadeEndZ, lifeTime),
                     drawingSize) {}

void ZTrailTest::addPoint(math::Vector2 const& position, float depthFactor, float alpha) {
    if (_trail) {
        // `ZTrail` reads the depth factor from `width`: at 1 the ribbon has its full width, and at
        // 4 none.
        _trail->appendJoint({.pos = position, .time = jointTime, .alpha = alpha, .width = depthFactor});
    }
}

} // namespace ap::trail
