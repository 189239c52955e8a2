/*
 * Turns swipes reported by the touch device into -1, 0 or 1 per axis. Each update first advances
 * the event group, then refreshes the events that were built on it.
 */
#include "game/ui/SwipeDetectorSwipeBased.h"

#include "game/inp/Manager.h"
#include "game/inp/events/TouchEvents.h"

namespace ui {

using inp::TouchDevice;

SwipeDetectorSwipeBased::SwipeDetectorSwipeBased()
    : _group(inp::Manager::instance(), TouchDevice::SwipeDirectionCount) {
    for (uint32_t direction = 0; direction < _swipes.size(); ++direction) {
        _swipes[direction] = new inp::SwipeEvent(&_group, inp::findTouchDevice(), direction);
    }
}

void SwipeDetectorSwipeBased::update(uint32_t milliseconds, InputCursor const&) {
    // The group counts in seconds: 16 milliseconds become 0.016.
    _group.update(static_cast<float>(milliseconds) * 0.001f);
    _directionX = _direction(TouchDevice::SwipeLeft, TouchDevice::SwipeRight);
    _directionY = _direction(TouchDevice::SwipeUp, TouchDevice::SwipeDown);
}

// The positive direction wins when both have fired, and the negative event is then not refreshed
// in this call.
int SwipeDetectorSwipeBased::_direction(TouchDevice::SwipeDirection negative,
                                        TouchDevice::SwipeDirection positive) const {
    if (_swipes[positive]->refresh()) {
        return 1;
    }
    return _swipes[negative]->refresh() ? -1 : 0;
}

} // namespace ui
