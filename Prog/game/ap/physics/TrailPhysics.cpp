/*
 * Draws one random aim near the centre of the screen at construction, and derives from it the unit
 * direction and the exit point, which then stay fixed. Updates wait for the delay and move the
 * point along that direction. `createWithFlightTime` first builds a motionless object, because its
 * speed depends on the direction that the constructor draws.
 */
#include "game/ap/physics/TrailPhysics.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "math/RandGen.h"

namespace ap {
namespace {

// Leaves a gap around the centre. With a spread of 100, a second draw of 0.4 makes the share 20,
// and the result is -80 or 70, depending on the first draw.
float drawAimOffset(float spread) {
    math::RandGen& random = math::RandGen::getGlobal();
    bool const isBeforeCentre = random.getFloat() > 0.5f;
    float const share = random.getFloat() * 0.5f * spread;
    return isBeforeCentre ? share - spread : share + 0.5f * spread;
}

math::Vector2 drawDirection(math::Vector2 const& start, float spread) {
    float const offsetX = drawAimOffset(spread);
    float const offsetY = drawAimOffset(spread);
    math::Vector2 const toAim = viewportSize() / 2 + math::Vector2(offsetX, offsetY) - start;
    // An aim less than a pixel away gives no dependable direction, and one at the start itself has
    // no length to divide by. The diagonal stands in for it.
    return math::normalized(math::length(toAim) >= 1 ? toAim : math::Vector2(1, 1));
}

// Finds how far along the direction each of the two edges ahead lies, and takes the nearer. On 800
// by 600 pixels, from (100, 100) along (0.6, 0.8), the side is 1167 away and the bottom 625, so
// the exit is (475, 600). An axis without motion counts as infinitely far and cannot win.
math::Vector2 exitPoint(math::Vector2 const& start, math::Vector2 const& direction) {
    math::Vector2 const size = viewportSize();
    math::Vector2 const edge(direction.x > 0 ? size.x : 0, direction.y > 0 ? size.y : 0);
    float const toSide = direction.x != 0 ? (edge.x - start.x) / direction.x : math::infinity;
    float const toTopOrBottom = direction.y != 0 ? (edge.y - start.y) / direction.y : math::infinity;
    if (toSide >= toTopOrBottom) {
        return {start.x + direction.x * toTopOrBottom, edge.y};
    }
    return {edge.x, start.y + direction.y * toSide};
}

/// Along one axis.
float distanceToEdgeAhead(float position, float direction, float extent) {
    // Slower motion along an axis counts as none, so that its edge drops out of the minimum taken
    // by the caller.
    constexpr float leastMotion = 0.0001f;
    if (direction > leastMotion) {
        return extent - position;
    }
    return direction < -leastMotion ? position : math::infinity;
}

} // namespace

TrailPhysics::TrailPhysics(math::Vector2 const& position, float speed, float acceleration, float delay,
                           float spread)
    : ActionPointPhysicsBase(position),
      _start(position),
      _direction(drawDirection(position, spread)),
      _exit(exitPoint(position, _direction)),
      _speed(speed),
      _acceleration(acceleration),
      _delay(delay) {}

ComponentPtr<TrailPhysics> TrailPhysics::createWithFlightTime(math::Vector2 const& position, float spread,
                                                              float flightTime) {
    auto physics = makeComponent<TrailPhysics>(position, 0.0f, 0.0f, 0.0f, spread);
    if (!physics) {
        return nullptr;
    }
    math::Vector2 const direction = physics->_direction;
    // Handled apart, since the speed below divides by the time. The point is put one pixel beyond
    // its exit and stays there, as its speed and acceleration are 0.
    if (flightTime == 0) {
        physics->_position = physics->_exit + direction;
        return physics;
    }
    math::Vector2 const size = viewportSize();
    float const way = std::min(distanceToEdgeAhead(position.x, direction.x, size.x),
                               distanceToEdgeAhead(position.y, direction.y, size.y));
    physics->_speed = way / flightTime;
    return physics;
}

void TrailPhysics::update(float dt) {
    _elapsed += dt;
    if (_elapsed > _delay) {
        // The step uses the speed from before this frame's acceleration. At speed 100,
        // acceleration 50 and a `dt` of 0.1 the point moves 10 pixels, and then the speed becomes
        // 105.
        _position += _direction * _speed * dt;
        _speed += _acceleration * dt;
    }
    if (_isOnScreen()) {
        return;
    }
    // Spans the call, because `_point` is read again after the listeners have run.
    UseScope const inUse(*this);
    if (!_raise("onOutOfScreen") && _point) {
        _point->forceDelete();
    }
}

} // namespace ap
