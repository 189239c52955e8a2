#pragma once

#include "tools/builder/Output.h"

#include <cstdint>
#include <functional>

namespace builder {

/// Signed 16-bit sound, with its channels interleaved.
struct Samples {
    std::vector<int16_t> values;
    uint32_t channels = 1;
    uint32_t sampleRate = 44100;
};

/// One channel of `wave`, which gives a level from -1 to 1 for a time in seconds.
Samples synthesise(double seconds, std::function<double(double)> const& wave, uint32_t sampleRate = 44100);

/// A sine, and the same as a steady sound.
double sine(double hertz, double time);
Samples tone(double hertz, double amplitude, double seconds);

inline constexpr int defaultOggQuality = 4;

/// An Ogg Vorbis file, made by `oggenc`. The same arguments always give the same bytes.
Bytes encodeOgg(Samples const& samples, int quality = defaultOggQuality, int serial = 1);

} // namespace builder
