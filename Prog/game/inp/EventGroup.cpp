/*
 * Events enter and leave the group through their own constructor and destructor.
 */
#include "game/inp/EventGroup.h"

namespace inp {

EVENT_GROUP::~EVENT_GROUP() {
    // Deleting an event makes it call _forget, which erases it from _surplus; that is what ends
    // this loop.
    while (!_surplus.empty()) {
        delete _surplus.back();
    }
    destroyAll();
}

void EVENT_GROUP::update(float dt) {
    // Must change before the refreshes, which skip events stamped with the current number.
    ++_frameNumber;
    _timeStep = dt;
    forEach([](EVENT& event) { event.refresh(); });
}

void EVENT_GROUP::_adopt(EVENT* event) {
    if (!add(event)) {
        _surplus.push_back(event);
    }
}

void EVENT_GROUP::_forget(EVENT* event) {
    if (!remove(event)) {
        std::erase(_surplus, event);
    }
}

} // namespace inp
