/*
 * Tests the point's circle against a target's areas, in pixels, and raises the event named by the
 * first area in the list that it meets. It can strike only while the point is active, and a strike
 * disarms it, after which both the test and the prediction find nothing. An area without a line
 * length is a circle; the others are lines, and only they send a direction with the event.
 */
#include "game/ap/hit/ShootHit.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "game/target/Target.h"
#include "luax/Native.h"
#include "math/Intersection.h"

namespace ap::hit {
namespace {

using target::Target;

bool isCircle(Target::Area const& area) {
    return area.lineLength <= 0;
}

bool meets(HitArea const& shot, Target::Area const& area) {
    if (!area.isPlaced()) {
        return false;
    }
    math::Vector3 const centre = inScreenPlane(area.screenCentre());
    if (isCircle(area)) {
        // Touching is not enough: radii of 10 and 5 meet at a distance of 14.9 but not at 15.
        return math::distance(shot.centre, centre) < shot.radius + Target::getAreaScreenRadius(area);
    }
    return math::intersectSegment(centre, inScreenPlane(area.screenLineEnd()), shot);
}

math::Vector2 bounceDirection(math::Vector2 const& velocity, Target::Area const& line) {
    math::Vector2 const along = line.screenLineEnd() - line.screenCentre();
    // The normal is the line turned by 90 degrees. For a velocity of (3, 4) and a line along x, it
    // is (0, 1), and the result is (0.6, -0.8).
    return math::normalized(math::reflect(velocity, math::normalized(math::Vector2(-along.y, along.x))));
}

} // namespace

void ShootHit::hitTest(Target const& target) {
    if (!_isArmed()) {
        return;
    }
    HitArea const shot = getHitArea();
    auto const areas = target.getAreas();
    auto const area =
        std::ranges::find_if(areas, [&](Target::Area const& area) { return meets(shot, area); });
    if (area == areas.end()) {
        return;
    }
    // Set before the event, so that a script which leads back here finds the component disarmed.
    _hit = true;

    // Making a Lua value may run finalisers, so even before the event both the area and this component can
    // go.
    UseScope const inUse(*this);
    cstl::StringDC<char> const event = area->text;
    _raise(event.data(),
           isCircle(*area) ? luax::Object() : luax::fromNative(bounceDirection(_point->getSpeed(), *area)));
}

HitArea ShootHit::getHitArea() const {
    if (!_point) {
        return HitDummy::getHitArea();
    }
    return {inScreenPlane(_point->getScreenPos()), _radiusScale * _point->getDrawingSize()};
}

bool ShootHit::willHit(Target const& target) const {
    if (!_isArmed()) {
        return false;
    }
    math::Vector2 const position = _point->getScreenPos();
    math::Vector2 const heading = math::normalized(_point->getSpeed());
    // Lines are left out. The ray has no end, so a circle far ahead counts too.
    return std::ranges::any_of(target.getAreas(), [&](Target::Area const& area) {
        return area.isPlaced() && isCircle(area) &&
               math::rayTouchesCircle2D(position, heading, area.screenCentre(),
                                        Target::getAreaScreenRadius(area));
    });
}

bool ShootHit::_isArmed() const {
    return !_hit && _point && _point->getState() == PS_ACTIVE;
}

} // namespace ap::hit
