/*
 * Recognises a double press and a turn through four directions, each with a small state machine
 * that moves on by the frame's time. Both refresh the events they read before they use them, and
 * each has one timer that starts again as the gesture proceeds. The double press leaves its own
 * `state` standing until the phase has been handled, while the rotator clears it first.
 */
#include "game/inp/events/GestureEvents.h"

namespace inp {
namespace {

/// A source that turns off with at least this value hasn't ended its click.
constexpr float clickEndValue = 0.7f;
constexpr float pushedValue = 0.5f;

} // namespace

void EVENT_DBLCLICK::evaluate(float dt) {
    bool const isOn = _source.refresh();
    switch (_phase) {
    case Phase::FirstPress:
        _watchFirstPress(isOn, dt);
        break;
    case Phase::Settling:
        _settle(isOn, dt);
        break;
    case Phase::SecondPress:
        if (isOn) {
            signal(_source.value);
            return;
        }
        _awaitSecondPress(dt);
        break;
    }
    switchOff();
}

void EVENT_DBLCLICK::_watchFirstPress(bool isOn, float dt) {
    if (isOn) {
        _timer += dt;
    } else if (_isHeld && _timer > _longLimit) {
        _enter(Phase::FirstPress);
    } else if (_isHeld) {
        // With limits of 0.1 and 0.4, a press of 0.05 settles first, one of 0.2 leads straight to
        // the wait for the second, and one of 0.5 is dropped by the branch above.
        _enter(_timer >= _shortLimit ? Phase::SecondPress : Phase::Settling);
    }
    _isHeld = isOn;
}

void EVENT_DBLCLICK::_settle(bool isOn, float dt) {
    _timer += dt;
    if (_timer < _shortLimit) {
        return;
    }
    if (_timer > _longLimit) {
        // The timer runs on, so that the press which is under way counts as too long.
        _phase = Phase::FirstPress;
    } else if (!isOn) {
        _enter(Phase::SecondPress);
    }
}

void EVENT_DBLCLICK::_awaitSecondPress(float dt) {
    // `evaluate()` switches off only after this call, so `state` still tells whether the frame
    // before signalled.
    bool const hasSignalled = state;
    if (!hasSignalled) {
        _timer += dt;
    }
    if (hasSignalled ? _source.value.x < clickEndValue : _timer > _longLimit) {
        _enter(Phase::FirstPress);
    }
}

void EVENT_DBLCLICK::_enter(Phase phase) {
    _phase = phase;
    _timer = 0;
}

void EVENT_ROTATOR::evaluate(float dt) {
    switchOff();
    switch (_phase) {
    case Phase::Idle:
        _lookForStart();
        break;
    case Phase::Turning:
        _followTurn(dt);
        break;
    case Phase::Fired:
        _phase = Phase::Idle;
        break;
    }
}

void EVENT_ROTATOR::_lookForStart() {
    for (int direction = 0; direction < directionCount; ++direction) {
        if (_isPushed(direction)) {
            _phase = Phase::Turning;
            _firstDirection = direction;
            _pushedCount = 0;
            _timer = 0;
            // Directions 0 and 2 are opposite on x, 1 and 3 on y: 2 alone at 0.8 gives (-0.8, 0).
            _startValue = {_push(0) - _push(2), _push(1) - _push(3)};
            return;
        }
    }
}

void EVENT_ROTATOR::_followTurn(float dt) {
    _timer += dt;
    // Nothing is counted yet in the first frame of a turn, which makes its limit 0, so the
    // starting direction must still be pushed then. With a limit of 1 s and two counted, the turn
    // is given up once the timer passes 0.5 s.
    if (_isPushed((_firstDirection + _pushedCount) % directionCount)) {
        ++_pushedCount;
    }
    if (_pushedCount == directionCount) {
        _phase = Phase::Fired;
        set(true, _startValue.x, _startValue.y);
    } else if (_timer > _timeLimit * static_cast<float>(_pushedCount) / directionCount) {
        _phase = Phase::Idle;
    }
}

float EVENT_ROTATOR::_push(int direction) {
    _directions[direction]->refresh();
    return _directions[direction]->value.x;
}

bool EVENT_ROTATOR::_isPushed(int direction) {
    // `_push()` has to come first, as it refreshes the direction whose `state` is then read.
    return _push(direction) > pushedValue && _directions[direction]->state;
}

} // namespace inp
