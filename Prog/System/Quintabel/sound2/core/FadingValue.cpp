/*
 * Stores where the value is going, and subtracts what each running change still owes. With a
 * target of 10 and a change of 4 that is a quarter done, the value is 10 - 4 * 0.75 = 7.
 */
#include "sound2/core/FadingValue.h"

#include <algorithm>

namespace sound2 {

void FadingValue::fadeTo(float target, uint32_t now, Fade const& fade) {
    // The running changes are part of the present value, so it is read before they are cleared.
    float const delta = target - evaluate(now);
    _changes.clear();
    _changes.push_back({delta, {fade, now}});
    _target = target;
}

void FadingValue::fadeBy(float delta, uint32_t now, Fade fade) {
    _target += delta;
    if (_changes.full()) {
        // It joins the slowest, so that neither is cut short.
        auto const timeLeft = [now](Change const& change) { return change.fade.timeLeft(now); };
        Change* const slowest = std::ranges::max_element(_changes, {}, timeLeft);
        // Only the rest is taken over: a change of 6 that is half done adds 3.
        delta += slowest->delta * (1 - slowest->fade.progress(now));
        fade.durationMs = std::max(fade.durationMs, timeLeft(*slowest));
        _changes.erase(slowest);
    }
    _changes.push_back({delta, {fade, now}});
}

float FadingValue::evaluate(uint32_t now) {
    float value = _target;
    for (Change* change = _changes.begin(); change != _changes.end();) {
        float const progress = change->fade.progress(now);
        value -= change->delta * (1 - progress);
        change = progress == 1 ? _changes.erase(change) : change + 1;
    }
    return value;
}

} // namespace sound2
