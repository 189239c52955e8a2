/*
 * Derives an event's state and value from one or two other events, without any timer. Only the
 * clamp also depends on its own earlier state.
 */
#include "game/inp/events/LogicEvents.h"

namespace inp {
namespace {

constexpr float overwhelmingValue = 8192;

float weaker(float a, float b) {
    return std::abs(a) < std::abs(b) ? a : b;
}

float stronger(float a, float b) {
    return std::abs(a) > std::abs(b) ? a : b;
}

} // namespace

void EVENT_AND::evaluate(float) {
    switchOff();
    if (_a.refresh() && _b.refresh()) {
        set(true, weaker(_a.value.x, _b.value.x), weaker(_a.value.y, _b.value.y));
    }
}

void EVENT_OR::evaluate(float) {
    switchOff();
    if (_a.refresh() || _b.refresh()) {
        set(true, stronger(_a.value.x, _b.value.x), stronger(_a.value.y, _b.value.y));
    }
}

// Beside an operand at 0.3, an `EVENT_AND` takes the 0.3, as its magnitude is below 8192.
void EVENT_NOT::evaluate(float) {
    set(true, overwhelmingValue, overwhelmingValue);
    if (_source.refresh()) {
        set(false, _source.value.x > 0 ? 0 : overwhelmingValue, _source.value.y > 0 ? 0 : overwhelmingValue);
    }
}

void EVENT_CLAMP::evaluate(float) {
    bool const isSourceOn = _source.refresh();
    // With limits of 0.8 and 0.3, a source that is on at 0.5 matches neither branch and leaves the
    // event as it was.
    if (isSourceOn && _source.value.x > _high) {
        set(true, 1, 0);
    } else if (!isSourceOn || _source.value.x < _low) {
        switchOff();
    }
}

} // namespace inp
