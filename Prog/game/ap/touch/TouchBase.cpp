/*
 * Stores the latest state of a single finger and ignores the others. A finger that lifts stays
 * stored, marked as up. The update count is taken over along with the finger, so it goes on
 * growing across a change of component.
 */
#include "game/ap/touch/TouchBase.h"

namespace ap::touch {

TouchBase::TouchBase(ITouch const& other)
    : _prevTouch(other.getPrevTouch()),
      _curTouch(other.getCurTouch()),
      _touchUp(other.isTouchUp()),
      _updateCount(other.getLastUpdateCount()),
      _finger(other.getFinger()) {}

void TouchBase::touchTest(TouchRecord const& touch) {
    if (touch.finger == _finger) {
        _catch(touch);
    }
}

void TouchBase::_catch(TouchRecord const& touch) {
    _finger = touch.finger;
    _touchUp = !touch.isDown();
    _prevTouch = touch.previousPosition();
    _curTouch = touch.position();
    ++_updateCount;
}

} // namespace ap::touch
