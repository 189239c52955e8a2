/*
 * Holds the player clean-up, the clock and random numbers, and the arithmetic of notes.
 * SafeDeletePlayer() relies on ReleaseClip() to bring a player to rest before it is destroyed.
 */
#include "apps/ocarina/NLib.h"

#include "platform/app/App.h"
#include "platform/base/Numbers.h"
#include "platform/system/SystemTime.h"

#include <cmath>

namespace ocarina {

using Utility::Math;

void NLib::SafeDeletePlayer(std::unique_ptr<Player>& player) {
    if (player) {
        ReleaseClip(*player);
        player.reset();
    }
}

void NLib::ReleaseClip(Player& player) {
    switch (player.GetState()) {
    case PlayerState::Opened:
    case PlayerState::EndOfClip:
    case PlayerState::Paused:
    case PlayerState::Playing:
        player.Stop();
        // A clip that was stopped here still has to be closed, just like one found stopped.
        [[fallthrough]];
    case PlayerState::Stopped:
        player.Close();
        break;
    default:
        break;
    }
}

void NLib::Terminate() {
    Tizen::App::UiApp::GetInstance()->Terminate();
}

long long NLib::GetTicks() {
    __tickTime = Tizen::System::SystemTime::GetTicks();
    return __tickTime;
}

void NLib::InitRandom() {
    Math::Srand(static_cast<unsigned>(GetTicks()));
}

int NLib::Random(int max, int min) {
    // Unsigned arithmetic keeps a wide span from overflowing. With `max` 5 and `min` -5 the range
    // is 10; a draw of 23 leaves 3, and the result is -2.
    unsigned const range = static_cast<unsigned>(max) - static_cast<unsigned>(min);
    return range == 0
               ? min
               : static_cast<int>(static_cast<unsigned>(min) + static_cast<unsigned>(Math::Rand()) % range);
}

String NLib::GetNoteName(int semitone) {
    constexpr char const* names[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    return semitone >= 0 && semitone < std::ssize(names) ? names[semitone] : "";
}

float NLib::NoteFrequency(int octave, int semitone) {
    constexpr int baseOctave = 4;
    constexpr int baseSemitone = 9;
    constexpr double semitoneRatio = 1.0594630943592953;
    // Counts semitones from A and octaves from 4, where each octave doubles the result. With A4 at
    // 440, octave 4 and semitone 0 give about 261.63, and octave 5 gives 523.25. The result is 0
    // until SetBasePitchHertz() has set a pitch.
    return static_cast<float>(
        std::ldexp(__basePitchHertz * std::pow(semitoneRatio, semitone - baseSemitone), octave - baseOctave));
}

} // namespace ocarina
