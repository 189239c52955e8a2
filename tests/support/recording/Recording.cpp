/*
 * Turns sound into samples that tests can measure. They come from a WAV file or a computed sine,
 * part() and sounds() cut stretches out as new recordings, and the other methods reduce a
 * recording to one number. Cutting copies the samples, so a piece can outlive its source. An empty
 * recording measures 0 throughout.
 */
#include "tests/support/recording/Recording.h"

#include "platform/media/Wav.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace support {
namespace {

/// From -1 to 1: how much the samples resemble themselves `lag` samples later.
double selfSimilarity(std::span<float const> samples, size_t lag) {
    double product = 0;
    double energy = 0;
    for (size_t i = lag; i < samples.size(); ++i) {
        product += samples[i] * samples[i - lag];
        energy += samples[i] * samples[i] + samples[i - lag] * samples[i - lag];
    }
    // Two equal samples of 0.5 give 2 * 0.25 / 0.5 = 1, and opposite ones give -1. Silence, or a
    // lag beyond the samples, gives 0.
    return energy > 0 ? 2 * product / energy : 0;
}

} // namespace

Recording Recording::load(std::string const& path, int channel) {
    auto const sound = platform::readWav(path);
    if (!sound) {
        ADD_FAILURE() << "cannot read the recording " << path;
        // A rate of 1 keeps duration() from dividing by 0.
        return {1, {}};
    }
    std::vector<float> samples(sound->frameCount());
    for (size_t i = 0; i < samples.size(); ++i) {
        samples[i] = sound->sampleAt(static_cast<double>(i), channel);
    }
    return {sound->sampleRate, std::move(samples)};
}

Recording Recording::sine(double hertz, double amplitude, double seconds, int sampleRate) {
    std::vector<float> samples(static_cast<size_t>(seconds * sampleRate));
    for (size_t i = 0; i < samples.size(); ++i) {
        samples[i] = static_cast<float>(amplitude * std::sin(2 * std::numbers::pi * hertz * i / sampleRate));
    }
    return {sampleRate, std::move(samples)};
}

Recording::Recording(int sampleRate, std::vector<float> samples)
    : _sampleRate(sampleRate), _samples(std::move(samples)) {}

void Recording::save(std::string const& path) const {
    std::vector<std::int16_t> words;
    for (float const sample : _samples) {
        // Full scale is 32767 both ways. Samples have to lie within -1 to 1 to fit the 16 bits.
        words.push_back(static_cast<std::int16_t>(std::lround(sample * 32767)));
    }
    platform::WavWriter writer;
    EXPECT_TRUE(writer.open(path, _sampleRate, 1));
    writer.write(words);
}

Recording Recording::part(double from, double to) const {
    auto const at = [this](double time) {
        // Times outside the recording move to its nearest end, so -1 to 0.5 gives the first half
        // second.
        double const index = std::clamp(time * _sampleRate, 0.0, static_cast<double>(_samples.size()));
        return _samples.begin() + static_cast<std::ptrdiff_t>(index);
    };
    return {_sampleRate, {at(from), at(std::max(from, to))}};
}

std::vector<Recording> Recording::sounds(double minGap, double threshold) const {
    std::vector<Recording> found;
    auto const isLoud = [threshold](float sample) { return std::abs(sample) > threshold; };
    auto const end = _samples.end();
    for (auto first = std::ranges::find_if(_samples, isLoud); first != end;) {
        auto last = first;
        auto next = first;
        // `last` is the latest loud sample. Quiet ones, such as a wave's zero crossings, are
        // bridged while the next loud one comes soon enough: with a gap of 0.05 at 44100, one 2204
        // samples on still belongs, and one 2205 on starts a new sound.
        while ((next = std::find_if(last + 1, end, isLoud)) != end && next - last < minGap * _sampleRate) {
            last = next;
        }
        found.emplace_back(_sampleRate, std::vector<float>(first, last + 1));
        first = next;
    }
    return found;
}

double Recording::peak() const {
    float peak = 0;
    for (float const sample : _samples) {
        peak = std::max(peak, std::abs(sample));
    }
    return peak;
}

double Recording::level() const {
    double energy = 0;
    for (float const sample : _samples) {
        energy += sample * sample;
    }
    return _samples.empty() ? 0 : std::sqrt(energy / static_cast<double>(_samples.size()));
}

double Recording::largestStep() const {
    float step = 0;
    for (size_t i = 1; i < _samples.size(); ++i) {
        step = std::max(step, std::abs(_samples[i] - _samples[i - 1]));
    }
    return step;
}

double Recording::pitch() const {
    constexpr double lowestPitch = 50;
    constexpr double halfWindow = 0.1;
    constexpr double convincingSimilarity = 0.8;
    Recording const middle = part(duration() / 2 - halfWindow, duration() / 2 + halfWindow);

    // The period is the first convincing peak of similarity after the one at no lag at all.
    double before = 1;
    double here = selfSimilarity(middle._samples, 1);
    bool hasLeftFirstPeak = false;
    for (size_t lag = 1; lag < _sampleRate / lowestPitch; ++lag) {
        double const after = selfSimilarity(middle._samples, lag + 1);
        // Near lag 0 the similarity is high and falling, which would pass for a peak at once, so
        // it has to drop below 0 first. A sine of 441 hertz at 44100 does so after a quarter
        // period, 25 samples, and peaks at 100.
        hasLeftFirstPeak |= here < 0;
        // Values of 0.9, 1 and 0.94 around lag 100 give 100 + -0.04 / -0.32 = 100.125 samples,
        // about 440.4 hertz at 44100.
        if (hasLeftFirstPeak && here > convincingSimilarity && here > after) {
            // A parabola through the three values finds the peak between two samples.
            return _sampleRate / (lag + (before - after) / (2 * (before - 2 * here + after)));
        }
        before = std::exchange(here, after);
    }
    return 0;
}

double cents(double hertz, double reference) {
    // 880 over 440 gives 1200, and a `hertz` below the reference gives a negative number.
    return 1200 * std::log2(hertz / reference);
}

} // namespace support
