#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace platform {

/// A recording in memory.
struct Sound {
    int sampleRate = 0;
    int channelCount = 0;
    /// The channels of one frame lie side by side.
    std::vector<std::int16_t> samples;

    size_t frameCount() const { return channelCount > 0 ? samples.size() / channelCount : 0; }

    /// From -1 to 1, at any moment between two frames; silence outside the recording. A recording with fewer
    /// channels answers with its last one.
    float sampleAt(double frame, int channel) const;
};

} // namespace platform
