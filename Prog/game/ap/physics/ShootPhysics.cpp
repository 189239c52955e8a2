#include "game/ap/physics/ShootPhysics.h"

#include "game/ap/ActionPoint.h"

namespace ap {
namespace {

/// The path of a new shot reaches as far as it will fly in this many seconds.
constexpr float initialPathTime = 0.25f;

} // namespace

ShootPhysics::ShootPhysics(math::Vector2 const& direction, math::Vector2 const& position, float speed)
    : ActionPointPhysicsBase(position),
      _velocity(math::normalized(direction) * speed),
      _start(position),
      _farthest(position + _velocity * initialPathTime) {}

void ShootPhysics::update(float dt) {
    math::Vector2 const previous = _position;
    _position += _velocity * dt;
    if (_point && !_isOnScreen()) {
        _point->forceDelete();
    }
    _recordStep(previous);
}

void ShootPhysics::_recordStep(math::Vector2 const& previous) {
    if (math::distance(_start, _farthest) < math::distance(_start, _position)) {
        _farthest = _position;
    }
    _travelled += math::distance(previous, _position);
}

} // namespace ap
