#include "samples/builders/Builder.h"
#include "tools/builder/sound/SoundBank.h"

#include <cmath>

namespace samples {
namespace {

using builder::sine;
using sound2::Action;

/// A small bell: two partials that die away, behind an attack that is just long enough not to click.
double chime(double time) {
    double const attack = std::min(time / 0.004, 1.0);
    return 0.4 * attack *
           (sine(880, time) * std::exp(-9 * time) + 0.4 * sine(2430, time) * std::exp(-20 * time));
}

void buildSounds(Folders const& folders) {
    builder::SoundBank bank;
    builder::Samples const samples = builder::synthesise(0.7, chime);
    bank.events["chime"] = {
        {Action::Play, &bank.root.addSound("Chime", bank.addOgg(encodeOgg(samples), samples))}};

    for (auto const& [path, bytes] : bank.files()) {
        folders.write(path, bytes);
    }
}

Builder const sounds(buildSounds);

} // namespace
} // namespace samples
