/*
 * Reads a sound at a fractional frame by blending its two neighbours linearly.
 */
#include "platform/media/Sound.h"

#include <algorithm>
#include <cmath>

namespace platform {

float Sound::sampleAt(double frame, int channel) const {
    if (frame < 0 || frame >= static_cast<double>(frameCount())) {
        return 0;
    }
    constexpr float fullScale = 32768;
    auto const whole = static_cast<size_t>(frame);
    // In stereo, frame 2.25 of channel 1 takes three quarters of sample 5 and one quarter of
    // sample 7.
    size_t const index = whole * channelCount + std::min(channel, channelCount - 1);
    float const before = samples[index];
    float const after = whole + 1 < frameCount() ? samples[index + channelCount] : 0;
    return std::lerp(before, after, static_cast<float>(frame - static_cast<double>(whole))) / fullScale;
}

} // namespace platform
