/*
 * Adds up frame times and starts the point appearing once they exceed the wait.
 */
#include "game/ap/generator/WaitGenerator.h"

#include "game/ap/ActionPoint.h"

namespace ap::generator {

void WaitGenerator::update(float dt) {
    if (_ready) {
        return;
    }
    _elapsed += dt;
    // A wait of 0 ends at the first update whose `dt` is above 0.
    if (_elapsed > _waitTime) {
        _ready = true;
        _point->startAppearing();
    }
}

void WaitGenerator::reset() {
    _elapsed = 0;
    _ready = false;
}

} // namespace ap::generator
