/*
 * Moves a time through a range in the way the play type asks. The two single types stop once the
 * time has left the range, the cyclic ones wrap it around or reverse at the ends, and a type
 * beyond the named ones just adds up the steps.
 */
#include "part/TimeController.h"

#include "cstl/Saturate.h"
#include "ovs/Log.h"
#include "str/CString.h"

#include <cmath>

namespace part {

TimeController::PlayType TimeController::playTypeFromName(std::string_view name) {
    for (uint32_t type = 0; type < std::size(playTypeNames); ++type) {
        if (str::equalsI(name, playTypeNames[type])) {
            return PlayType(type);
        }
    }
    // An empty name gives the default without a warning.
    if (!name.empty()) {
        OVS_LOG_WARNING("TimeController") << "Incorrect play type '" << name << "', defaulting to Playing";
    }
    return Playing;
}

void TimeController::setPlayType(uint32_t type) {
    _playType = type;
    if (type > CycleWithReversePlaying) {
        _direction = Direction::None;
    } else if (type == ReversePlaying || type == CycleReversePlaying) {
        _direction = Direction::Backward;
    } else {
        _direction = Direction::Forward;
    }
}

void TimeController::setRange(float from, float to) {
    _from = from;
    _to = to;
}

void TimeController::restart() {
    if (_playType == ReversePlaying || _playType == CycleReversePlaying) {
        _time = _to;
    } else if (_playType <= CycleWithReversePlaying) {
        _time = _from;
    }
    _state = State::Running;
}

void TimeController::update(float step) {
    _time += _direction == Direction::Backward ? -step : step;
    if (_playType == Playing || _playType == ReversePlaying) {
        // The end itself still counts as running. The time isn't clamped, and a NaN stops it too.
        if (!(_time >= _from && _time <= _to)) {
            _state = State::Stopped;
        }
    } else if (_playType <= CycleWithReversePlaying) {
        _keepInCycle();
    }
}

float TimeController::shareBeforeEnd(float step) const {
    if ((_playType != Playing && _playType != ReversePlaying) || !(_to > _from)) {
        return 1;
    }
    // Measured from the present time, so it has to be asked before `update` adds the step. With
    // 0.1 left and a step of 0.4, the share is 0.25. A step of 0 gives 1 without a division.
    float const left = std::max(_direction == Direction::Backward ? _time - _from : _to - _time, 0.0f);
    return left < step ? left / step : 1;
}

void TimeController::_keepInCycle() {
    float const length = _to - _from;
    // An empty or reversed range pins the time to its start, and keeps a zero length out of
    // `fmod`.
    if (!(length > 0)) {
        _time = _from;
    } else if (_playType == CyclePlaying && _time > _to) {
        // In a range from 1 to 3, a time of 3.5 becomes 1 + fmod(2.5, 2) = 1.5.
        _time = _from + std::fmod(_time - _from, length);
    } else if (_playType == CycleReversePlaying && _time < _from) {
        _time = _to - std::fmod(_to - _time, length);
    } else if (_playType == CycleWithReversePlaying && (_time > _to || _time < _from)) {
        _bounce(_time > _to ? _time - _to : _from - _time);
    }
}

void TimeController::_bounce(float overshoot) {
    float const length = _to - _from;
    // Each whole length of the overshoot is one more turn.
    if (cstl::saturate<int32_t>(overshoot / length) % 2 == 0) {
        _direction = _direction == Direction::Backward ? Direction::Forward : Direction::Backward;
    }
    float const rest = std::fmod(overshoot, length);
    _time = _direction == Direction::Forward ? _from + rest : _to - rest;
}

} // namespace part
