// The sample's sound events, all synthesised.

#include "samples/builders/Builder.h"
#include "tools/builder/sound/SoundBank.h"

#include <cmath>

namespace samples {
namespace {

using builder::sine;
using Wave = std::function<double(double)>;

constexpr uint32_t sampleRate = 22050;

/// Dies away at `rate`, behind an attack that is just long enough not to click.
double struck(double time, double rate) {
    return time < 0 ? 0 : std::min(time / 0.004, 1.0) * std::exp(-rate * time);
}

Wave bell(double hertz, double rate) {
    return [=](double time) {
        return 0.3 * sine(hertz, time) * struck(time, rate) +
               0.1 * sine(2.76 * hertz, time) * struck(time, 20);
    };
}

/// A tone that slides evenly from one pitch to another, and swells and fades on the way.
Wave sweep(double fromHertz, double toHertz, double seconds) {
    return [=](double time) {
        double const meanHertz = std::lerp(fromHertz, toHertz, time / seconds / 2);
        return sine(0.5 / seconds, time) *
               (0.16 * sine(meanHertz, time) + 0.08 * sine(1.51 * meanHertz, time));
    };
}

/// A falling drum with a clatter of unrelated partials.
Wave thud(double hertz) {
    return [=](double time) {
        double const clatter = sine(7.3 * hertz, time) * sine(11.9 * hertz, time) * sine(2.3 * hertz, time);
        return 0.4 * sine(hertz * (1 - 0.6 * time), time) * struck(time, 11) +
               0.25 * clatter * struck(time, 22);
    };
}

/// Bells one after the other, of which the last rings on.
Wave tune(std::vector<double> notes) {
    return [=](double time) {
        constexpr double beat = 0.13;
        double level = 0;
        for (size_t note = 0; note < notes.size(); ++note) {
            level += bell(notes[note], note + 1 < notes.size() ? 12 : 3.5)(time - note * beat);
        }
        return level;
    };
}

void buildSounds(Folders const& folders) {
    builder::SoundBank bank;
    auto const add = [&](std::string const& event, double seconds, Wave const& wave) {
        builder::Samples const samples = builder::synthesise(seconds, wave, sampleRate);
        bank.events[event] = {
            {sound2::Action::Play, &bank.root.addSound(event, bank.addOgg(encodeOgg(samples), samples))}};
    };
    add("catch", 0.25, bell(587, 24));
    add("chime", 0.7, bell(880, 9));
    add("throw", 0.3, sweep(300, 1100, 0.3));
    add("cast", 0.5, sweep(420, 140, 0.5));
    add("hit", 0.5, thud(130));
    add("wound", 0.5, thud(80));
    add("parry", 0.4, bell(1568, 14));
    add("victory", 2, tune({523.3, 659.3, 784, 1046.5}));
    add("defeat", 2, tune({392, 349.2, 311.1, 261.6}));

    for (auto const& [path, bytes] : bank.files()) {
        folders.write(path, bytes);
    }
}

Builder const sounds(buildSounds);

} // namespace
} // namespace samples
