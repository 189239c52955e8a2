/*
 * Compares the position with a viewport that runs from 0 to its size on both axes.
 */
#include "game/ap/physics/ActionPointPhysicsBase.h"

#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {

bool ActionPointPhysicsBase::_isOnScreen() const {
    math::Vector2 const size = viewportSize();
    return _position.x >= 0 && _position.x <= size.x && _position.y >= 0 && _position.y <= size.y;
}

} // namespace ap
