/*
 * Stores how far the level is from its aim, and lets the running fades shrink that by multiplying.
 * With a distance of 1 and two fades half done, 0.25 is left, so an envelope that is on stands at
 * 0.75.
 */
#include "sound2/core/Envelope.h"

#include <algorithm>

namespace sound2 {

void Envelope::request(bool on, uint32_t now, Fade const& fade) {
    float const level = evaluate(now);
    if (on != _isOn) {
        _isOn = on;
        // From a level of 0.3 there is 0.7 to go up or 0.3 to go down.
        _distance = on ? 1 - level : level;
        _fades.clear();
    }
    if (_fades.full()) {
        // The one that would end last matters least, and keeps what it has done.
        auto const timeLeft = [now](RunningFade const& running) { return running.timeLeft(now); };
        RunningFade* const slowest = std::ranges::max_element(_fades, {}, timeLeft);
        _distance *= 1 - slowest->progress(now);
        _fades.erase(slowest);
    }
    _fades.push_back({fade, now});
}

float Envelope::evaluate(uint32_t now) {
    float distance = _distance;
    for (RunningFade const& fade : _fades) {
        distance *= 1 - fade.progress(now);
    }
    if (distance == 0) {
        _distance = 0;
        _fades.clear();
    }
    return _isOn ? 1 - distance : distance;
}

} // namespace sound2
