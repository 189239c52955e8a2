#include "swf/Playback.h"

#include <cmath>

namespace swf {
namespace {

/// Up to this many frames are stepped one by one, which fixes how `time` rounds.
constexpr int maxSingleSteps = 1024;

} // namespace

void Playback::advance(float seconds) {
    if (!isPlaying || std::isnan(seconds)) {
        return;
    }
    time += seconds;
    for (int steps = 0; isPlaying && time > frameDuration; ++steps) {
        if (steps == maxSingleSteps) {
            _leap();
            return;
        }
        time -= frameDuration;
        _step();
        if (frameDuration <= 0 && isCycled) {
            // No time is ever used up, so such a loop goes on by one frame for each advance.
            time = 0;
            return;
        }
    }
}

void Playback::_step() {
    bool const isAtEnd = direction() > 0 ? frame >= to : frame <= to;
    if (!isAtEnd) {
        frame += static_cast<uint32_t>(direction());
    } else if (isCycled) {
        frame = from;
    } else {
        _end();
    }
}

void Playback::_end() {
    frame = to;
    isPlaying = false;
    time = 0;
}

void Playback::_leap() {
    bool const isEndless = frameDuration <= 0 || std::isinf(time);
    double const steps = isEndless ? INFINITY : std::floor(double{time} / frameDuration);
    double const stepsToEnd = std::abs(static_cast<double>(to) - frame);
    time = isEndless ? 0 : std::fmod(time, frameDuration);

    if (steps <= stepsToEnd) {
        frame += static_cast<uint32_t>(steps) * static_cast<uint32_t>(direction());
    } else if (!isCycled) {
        _end();
    } else {
        double const length = std::abs(static_cast<double>(to) - from) + 1;
        double const intoRange = isEndless ? 0 : std::fmod(steps - stepsToEnd - 1, length);
        frame = from + static_cast<uint32_t>(intoRange) * static_cast<uint32_t>(direction());
    }
}

} // namespace swf
