/*
 * Turns raw key values into event states and values. Each `evaluate()` reads its keys through a
 * `KeySource`, compares the result with thresholds or a dead zone, and rescales what lies beyond.
 * The interrupt events share one `evaluate()` and differ in `readKey()`, which must set `value`
 * before the timer is checked.
 */
#include "game/inp/events/KeyEvents.h"

#include "game/inp/EventGroup.h"

#include <functional>
#include <limits>

namespace inp {
namespace {

/// The value of a key that is touched, but not beyond its press threshold.
constexpr float faintValue = 0.000001f;
constexpr float valueRange = 0.999999f;

// Maps the press threshold to `faintValue` and 1 to 1: with a threshold of 0.4, 0.7 gives about
// 0.5. The callers pass nothing below the threshold, so if that is 1, the first case avoids a
// division by 0.
float response(float magnitude, float press) {
    return magnitude >= 1 ? 1 : (magnitude - press) * valueRange / (1 - press) + faintValue;
}

float wholeSteps(float keyValue) {
    return std::trunc(std::abs(keyValue));
}

} // namespace

void EVENT_KEY::evaluate(float) {
    float const raw = _source.readStrongest(group().getManager(), _code);
    float const magnitude = std::abs(raw);
    if (magnitude > _press) {
        set(true, std::copysign(response(magnitude, _press), raw), 0);
    } else if (magnitude >= _release) {
        // `state` isn't touched: with thresholds of 0.4 and 0.15, a key at 0.2 stays on while it
        // is let go, and off while it is being pressed.
        value.x = faintValue;
    } else {
        switchOff();
    }
}

void EVENT_KEY_INTERRUPT::readKey() {
    float const raw = _source.readChoosing(group().getManager(), _code, std::greater());
    if (raw >= _press) {
        value.x = response(raw, _press);
    } else {
        value.x = raw >= _release ? faintValue : 0;
    }
}

void EVENT_KEY_INTERRUPT::evaluate(float dt) {
    _timer += dt;
    readKey();
    // Compares the rescaled value, so with a threshold of 0.4 the raw one must exceed about 0.64.
    if (value.x > _press) {
        state = _timer > _interval;
        if (state) {
            _timer = 0;
        }
    } else {
        state = false;
        // The next press signals at once.
        _timer = std::numeric_limits<float>::infinity();
    }
}

void EVENT_KEY_UNI_INTERRUPT::readKey() {
    // The choice so far is ignored, so of several devices with a whole step the last one listed
    // wins.
    float const raw = _source.readChoosing(group().getManager(), _code,
                                           [](float candidate, float) { return wholeSteps(candidate) >= 1; });
    if (raw >= _press) {
        value.x = response(raw, _press);
    } else if (raw <= -_press || wholeSteps(raw) >= _release) {
        value.x = raw < 0 ? -faintValue : faintValue;
    } else {
        value.x = 0;
    }
}

void EVENT_JOYSTICK::evaluate(float) {
    auto const read = [this](int code) {
        return std::abs(_source.readStrongest(group().getManager(), code));
    };
    math::Vector2 const stick(read(_right) - read(_left), read(_up) - read(_down));
    float const deflection = math::length(stick);
    if (deflection <= _deadZone) {
        switchOff();
        return;
    }
    // With a dead zone of 0.2, a deflection of 0.6 becomes 0.5. From 1 up it passes as it is, so
    // two full keys on a diagonal give about 1.41.
    float const strength = deflection >= 1 ? deflection : (deflection - _deadZone) / (1 - _deadZone);
    set(true, stick.x * strength / deflection, stick.y * strength / deflection);
}

} // namespace inp
