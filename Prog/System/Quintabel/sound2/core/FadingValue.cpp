#include "sound2/core/FadingValue.h"

namespace sound2 {

void FadingValue::fadeTo(float target, uint32_t now, Fade const& fade) {
    float const delta = target - evaluate(now);
    _changes.clear();
    _changes.push_back({delta, {fade, now}});
    _target = target;
}

void FadingValue::fadeBy(float delta, uint32_t now, Fade const& fade) {
    if (_changes.full()) {
        fadeTo(_target + delta, now, fade);
        return;
    }
    _changes.push_back({delta, {fade, now}});
    _target += delta;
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
