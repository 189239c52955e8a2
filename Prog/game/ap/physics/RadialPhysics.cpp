/*
 * Moves a point along the line from a centre through its present position, and works that
 * direction out again at each update.
 */
#include "game/ap/physics/RadialPhysics.h"

namespace ap {
namespace {

/// Any closer to the centre, the point flies down the screen.
constexpr float leastRadius = 0.001f;

} // namespace

RadialPhysics::RadialPhysics(math::Vector2 const& centre, float startSpeed, float acceleration,
                             gfx::SceneNode const& node, math::Vector3 const& localPoint)
    : ActionPointPhysicsBase(math::v2Zero),
      _centre(centre),
      _start(&node, localPoint),
      _speed(startSpeed),
      _acceleration(acceleration) {
    _position = _start.locate();
}

void RadialPhysics::update(float dt) {
    if (!std::exchange(_hasSetOut, true)) {
        // The node may have moved since the constructor placed the point, so the start is read
        // once more.
        _position = _start.locate();
    }
    math::Vector2 const outwards = _position - _centre;
    float const radius = math::length(outwards);
    math::Vector2 const direction = radius < leastRadius ? math::v2UnitY : outwards / radius;
    _position += direction * _speed * dt;
    // Changed after the move, so the first step still uses the start speed: 100 with an
    // acceleration of 50 covers 10 pixels in the first 0.1 seconds and 10.5 in the next.
    _speed += _acceleration * dt;
}

} // namespace ap
