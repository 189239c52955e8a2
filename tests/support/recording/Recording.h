#pragma once

#include <string>
#include <vector>

namespace support {

/// One channel of sound, from -1 to 1, to be measured. Times are in seconds.
class Recording {
public:
    /// Fails the test, and gives an empty recording, when the WAV file cannot be read.
    static Recording load(std::string const& path, int channel = 0);
    static Recording sine(double hertz, double amplitude, double seconds, int sampleRate = 44100);
    Recording(int sampleRate, std::vector<float> samples);

    void save(std::string const& path) const;

    std::vector<float> const& samples() const { return _samples; }
    double duration() const { return static_cast<double>(_samples.size()) / _sampleRate; }
    /// What there is of that stretch.
    Recording part(double from, double to) const;
    /// The stretches that are louder than `threshold`, as far as silences of at least `minGap` part them.
    /// Tests find their sounds with this, since a busy machine shifts them in time.
    std::vector<Recording> sounds(double minGap = 0.05, double threshold = 0.003) const;

    double peak() const;
    /// Root mean square; a sine's is its amplitude divided by the root of two.
    double level() const;
    /// The largest jump between two neighbouring samples, which is what a click is.
    double largestStep() const;
    /// The fundamental in hertz, from 50 up, of the steady tone in the middle; 0 when there is none.
    double pitch() const;

private:
    int _sampleRate;
    std::vector<float> _samples;
};

/// How far `hertz` lies above `reference`, in hundredths of a semitone.
double cents(double hertz, double reference);

} // namespace support
