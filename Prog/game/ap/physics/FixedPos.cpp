/*
 * Converts its UCS position to pixels once, and from then on only counts its time down.
 */
#include "game/ap/physics/FixedPos.h"

#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {

FixedPos::FixedPos(math::Vector2 const& positionUcs, float lifeTime)
    : ActionPointPhysicsBase(UCSToScreen(positionUcs)), _remainingTime(lifeTime) {}

void FixedPos::update(float dt) {
    // Read before the subtraction: with 0.1 left and steps of 0.06, the second update uses up the
    // time and the third raises the event.
    bool const wasOver = _remainingTime <= 0;
    _remainingTime -= dt;
    if (wasOver && _remainingTime < 0) {
        _raise("onFixedTimeout");
    }
}

} // namespace ap
