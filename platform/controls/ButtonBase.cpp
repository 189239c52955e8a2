/*
 * Turns touches into a pressed state and, when the finger lifts inside, into a tap that the
 * subclass answers.
 */
#include "platform/controls/ButtonBase.h"

#include "platform/host/InputEvent.h"

namespace Tizen::Ui::Controls {

void ButtonBase::_perform(int actionId) {
    _actionListeners.notify(&IActionEventListener::OnActionPerformed, *this, actionId);
}

void ButtonBase::_onTouch(platform::TouchPhase phase, Graphics::Point position) {
    bool const isInside = _area().Contains(position);
    bool const isLifted = phase == platform::TouchPhase::Up;
    _hasFinger = isInside && !isLifted;
    _changed();
    if (isInside && isLifted) {
        // Comes last, so listeners find the pressed state already cleared.
        _onTapped();
    }
}

void ButtonBase::_onTouchLost() {
    _hasFinger = false;
    _changed();
}

} // namespace Tizen::Ui::Controls
