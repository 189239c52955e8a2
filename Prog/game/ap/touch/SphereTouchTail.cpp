/*
 * Tests the finger against the circle of the plain sphere touch, then against smaller ones laid
 * out behind the point, opposite to its heading.
 */
#include "game/ap/touch/SphereTouchTail.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"

namespace ap::touch {
namespace {

constexpr int circleCount = 5;
constexpr float radiusRatio = 0.7f;

} // namespace

bool SphereTouchTail::_isHitBy(TouchRecord const& touch) const {
    math::Vector2 const finger = UCSToScreen(touch.position());
    FlightPath const path = _point->getFlightPath();
    math::Vector2 const speed = _point->getHeading();
    // A point that reports no speed is taken to head from its start to its present position.
    math::Vector2 const heading =
        math::normalized(speed != math::v2Zero ? speed : path.position - path.start);

    // Each centre lies on the rim of the circle before it.
    float radius = _scaledRadius();
    float behind = 0;
    // With a scaled radius of 100, the circles lie 0, 100, 170, 219 and about 253 pixels behind,
    // and the last has a radius of 24. The tail thus reaches about 277 pixels back.
    for (int circle = 0; circle < circleCount; ++circle) {
        if (math::distance(finger, path.position - heading * behind) <= radius) {
            return true;
        }
        behind += radius;
        radius *= radiusRatio;
    }
    return false;
}

} // namespace ap::touch
