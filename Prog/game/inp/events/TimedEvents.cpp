/*
 * Adds up frame time to repeat, limit, sample or delay a source's signal. Each event but the delay
 * refreshes its source in every `evaluate()`; the delay does so only when it may start or start
 * over.
 */
#include "game/inp/events/TimedEvents.h"

namespace inp {

void EVENT_AUTOREPEAT::evaluate(float dt) {
    bool const isOn = _source.refresh();
    switchOff();
    if (isOn && !_wasOn) {
        _timer = 0;
        signal(_source.value);
    } else if (isOn) {
        _timer += dt;
        if (_timer >= firstDelay && _timer - firstDelay >= period) {
            // Subtracting keeps the remainder: with the defaults the first repeat comes at 0.55 s
            // and sets the timer back to about 0.5, one period short of the next.
            _timer -= period;
            signal(_source.value);
        }
    }
    _wasOn = isOn;
}

void EventTimeLimited::evaluate(float dt) {
    switchOff();
    if (!_source.refresh()) {
        _elapsed = 0;
    } else if (_elapsed <= _limit) {
        _elapsed += dt;
        state = true;
    }
}

void EventPerSecondLimited::evaluate(float dt) {
    switchOff();
    bool const isOn = _source.refresh();
    if (_isPrimed && !isOn) {
        // Kept full while the source is off, so that the first frame with it on takes a sample.
        _accumulated = _period;
        return;
    }
    _accumulated += dt;
    if (_accumulated >= _period) {
        // With a period of 0.1, 0.25 s give one sample and leave 0.05. For a period of 0 `fmod`
        // would return NaN.
        _accumulated = _period > 0 ? std::fmod(_accumulated, _period) : 0;
        state = isOn;
    }
}

void EVENT_LONGER::evaluate(float dt) {
    if (!_source.refresh()) {
        _timer = 0;
        switchOff();
        return;
    }
    _timer += dt;
    if (_timer >= _duration) {
        signal(_source.value);
    }
}

bool EVENT_DELAY::_mayRestart() const {
    switch (_mode) {
    case RestartWhileOn:
        return _timer >= _delay && _timer <= _end;
    case RestartWhileWaiting:
        return _timer <= _delay;
    case RestartAlways:
        return _timer <= _end;
    default:
        return false;
    }
}

void EVENT_DELAY::evaluate(float dt) {
    if ((!_isRunning || _mayRestart()) && _source.refresh()) {
        _isRunning = true;
        _timer = 0;
    }
    if (!_isRunning) {
        return;
    }
    _timer += dt;
    // The frame that ends the run still reaches `switchOff()` below, so the early return above can
    // leave the event as it is.
    _isRunning = _timer <= _end;
    if (_isRunning && _timer >= _delay) {
        set(true, 1, 0);
    } else {
        switchOff();
    }
}

} // namespace inp
