/*
 * Moves the star by its velocity and records only steps that end on the screen, so the path and
 * the distance stop growing outside it.
 */
#include "game/ap/physics/ShurikenShootPhysics.h"

namespace ap {

void ShurikenShootPhysics::update(float dt) {
    math::Vector2 const previous = _position;
    _position += getSpeed() * dt;
    if (_isOnScreen()) {
        _recordStep(previous);
    } else {
        _raise("onOutOfScreen");
    }
}

} // namespace ap
