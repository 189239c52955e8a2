#include "sound2/core/Envelope.h"

namespace sound2 {

void Envelope::request(uint32_t sequence, bool on, uint32_t now, Fade const& fade) {
    if (_transitions.full()) {
        _transitions.pop_back();
    }
    _transitions.push_back({sequence, on, now, on ? 0.0f : 1.0f, fade});
}

void Envelope::reset(uint32_t lastSequence) {
    while (!_transitions.empty() && _transitions.front().sequence <= lastSequence) {
        _transitions.pop_front();
    }
    _isOn = _startsOn;
    _isSettled = true;
    _value = _startsOn;
}

void Envelope::evaluate(uint32_t now, Events& events) {
    // A settled run is discarded only now, because a reset in between may have needed its transitions again.
    while (_isSettled && !_transitions.empty() && _transitions.front().isOn == _isOn) {
        _transitions.pop_front();
    }

    uint32_t runLength = 0;
    for (; runLength < _transitions.size(); ++runLength) {
        Transition& next = _transitions[runLength];
        if (next.isOn == _isOn) {
            continue;
        }
        _settle(next.start, runLength, events);
        for (; runLength > 0; --runLength) {
            _transitions.pop_front();
        }
        next.from = _value;
        _isOn = next.isOn;
        _isSettled = false;
        events.push_back({this, next.sequence, _isOn, false});
    }
    _settle(now, runLength, events);
}

void Envelope::_settle(uint32_t time, uint32_t count, Events& events) {
    // The share of the way that is still to go; overlapping fades multiply it.
    float remaining = 1;
    for (uint32_t index = 0; index < count && !_isSettled; ++index) {
        Transition const& transition = _transitions[index];
        float const level = transition.levelAt(time);
        remaining *= _isOn ? 1 - level : level;
        if (time - transition.start >= transition.fade.durationMs) {
            _isSettled = true;
            events.push_back({this, transition.sequence, _isOn, true});
        }
    }
    remaining = _isSettled ? 0 : remaining;
    _value = _isOn ? 1 - remaining : remaining;
}

} // namespace sound2
