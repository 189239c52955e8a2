#include "game/ap/physics/GatherPhysic.h"

#include "game/ap/ActionPoint.h"

namespace ap {
namespace {

/// With no more seconds left than this, the point has arrived.
constexpr float arrivalTime = 0.001f;

} // namespace

void GatherPhysic::update(float dt) {
    math::Vector2 const goal = _goal.locate();
    if (_remainingTime > arrivalTime) {
        _position += (goal - _position) * dt / std::max(_remainingTime, dt);
    } else {
        _position = goal;
        if (_point) {
            _point->deactivate();
        }
    }
    _remainingTime = std::max(_remainingTime - dt, 0.0f);
}

} // namespace ap
