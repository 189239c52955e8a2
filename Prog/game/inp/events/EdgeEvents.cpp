/*
 * Derives events from a source, which `evaluate` refreshes before using its state. The front and
 * backside events compare that with the state kept from their previous call.
 */
#include "game/inp/events/EdgeEvents.h"

namespace inp {

void EVENT_SINGLE_FRONT::evaluate(float) {
    switchOff();
    bool const isOn = _source.refresh();
    if (isOn && !_wasOn) {
        signal(_source.value);
    }
    _wasOn = isOn;
}

void EVENT_SINGLE_BACKSIDE::evaluate(float) {
    switchOff();
    bool const isOn = _source.refresh();
    if (isOn && !_wasOn) {
        _firstValue = _source.value;
    } else if (!isOn && _wasOn) {
        signal(_firstValue);
    }
    _wasOn = isOn;
}

void EventSwitch::evaluate(float) {
    if (_source.refresh()) {
        state = !state;
    }
}

void EventNonReSignaling::evaluate(float) {
    if (_isSpent) {
        return;
    }
    bool const isOn = _source.refresh();
    // The first off after an on spends it; from then on the source isn't refreshed here.
    _isSpent = state && !isOn;
    state = isOn;
}

} // namespace inp
