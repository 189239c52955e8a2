/*
 * A hit is first noted on the point and taken in as the followed finger. The event comes last, so
 * scripts that it calls see the new state.
 */
#include "game/ap/touch/CatchingTouch.h"

#include "game/ap/ActionPoint.h"

namespace ap::touch {

void CatchingTouch::touchTest(TouchRecord const& touch) {
    if (_point && (touch.isDown() || !_point->isNewTo(touch)) && _isHitBy(touch)) {
        reportHit(touch);
    }
}

void CatchingTouch::reportHit(TouchRecord const& touch) {
    _point->noteCatch();
    _catch(touch);
    _raise(_eventName.data(), luax::Object(touch.id));
}

} // namespace ap::touch
