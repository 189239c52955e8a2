/*
 * Reads the touch device afresh in each `evaluate()`, so that the result depends on nothing from
 * earlier frames.
 */
#include "game/inp/events/TouchEvents.h"

#include "game/inp/TouchDevice.h"

namespace inp {

void SwipeEvent::evaluate(float) {
    state = _device && _device->isSwiped(_direction);
}

// Sorts the edges, because `evaluate()` relies on `_min` not exceeding `_max`: an x of 100 with a
// width of -30 spans 70 to 100.
TouchEvent::TouchEvent(EVENT_GROUP* group, TouchDevice const* device, float x, float y, float width,
                       float height)
    : EVENT(group),
      _device(device),
      _min(std::min(x, x + width), std::min(y, y + height)),
      _max(std::max(x, x + width), std::max(y, y + height)) {}

void TouchEvent::evaluate(float) {
    auto const isInside = [this](TouchDevice::TouchRecord const& touch) {
        return touch.x >= _min.x && touch.x <= _max.x && touch.y >= _min.y && touch.y <= _max.y;
    };
    bool const isTouched = _device && std::ranges::any_of(_device->getTouches(), isInside);
    set(isTouched, isTouched ? 1 : 0, 0);
}

} // namespace inp
