/*
 * Picks one of four diagonals when it is made, and keeps to it at a constant speed.
 */
#include "game/ap/physics/LoosePhysics.h"

#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {
namespace {

// In a viewport of 800 by 600, (500, 100) gives (1, -1) before normalising. A position level with
// the centre takes the positive side, so neither part is ever 0.
math::Vector2 outwardDiagonal(math::Vector2 const& position) {
    math::Vector2 const centre = viewportSize() / 2;
    return math::normalized(math::Vector2(position.x >= centre.x ? 1 : -1, position.y >= centre.y ? 1 : -1));
}

} // namespace

LoosePhysics::LoosePhysics(math::Vector2 const& position, float distance, float speed)
    : ActionPointPhysicsBase(position),
      _direction(outwardDiagonal(position)),
      _start(position),
      _speed(speed),
      _distance(distance) {}

void LoosePhysics::update(float dt) {
    _position += _direction * _speed * dt;
    if (math::distance(_start, _position) >= _distance) {
        _raise("onLooseFinish");
    }
}

} // namespace ap
