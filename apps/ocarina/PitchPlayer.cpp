/*
 * Picks the sound file for a note and keeps it sounding by starting it again whenever it ends.
 * Construct() must come before any playing or stopping, since those use `_player` unchecked; the
 * destructor also copes without one.
 */
#include "apps/ocarina/PitchPlayer.h"

#include "apps/ocarina/NLib.h"
#include "platform/app/App.h"

namespace ocarina {
namespace {

constexpr int lowestOctave = 3;
constexpr int highestOctave = 7;
constexpr int semitonesPerOctave = 12;
constexpr int maxNameLength = 32;

} // namespace

PitchPlayer::~PitchPlayer() {
    NLib::SafeDeletePlayer(_player);
}

void PitchPlayer::Construct() {
    _player = std::make_unique<Player>();
    _player->Construct(*this);
}

void PitchPlayer::SetPitch(int octave, int semitone) {
    _octave = octave;
    _semitone = semitone;
    PlayCurrentPitch();
}

void PitchPlayer::PlayCurrentPitch() {
    PlayFile(GetFileName());
}

void PitchPlayer::PlayFile(String const& fileName) {
    // The previous clip is closed first, so that the player is free to open another.
    Stop();
    if (!IsFailed(_player->OpenFile(Tizen::App::App::GetAppRootPath() + "data/" + fileName))) {
        // Read for every clip, so a changed ringtone volume takes effect with the next note.
        _player->SetVolume(NLib::GetPlayerVolume());
        _player->Play();
    }
}

void PitchPlayer::Stop() {
    NLib::ReleaseClip(*_player);
}

String PitchPlayer::GetFileName() const {
    if (_octave < lowestOctave || _octave > highestOctave || _semitone < 0 ||
        _semitone >= semitonesPerOctave) {
        return "ocarina_4_00.ogg";
    }
    // Octave 5 with semitone 1 gives ocarina_5_01.ogg.
    return String::Format(maxNameLength, "ocarina_%d_%02d.ogg", _octave, _semitone);
}

void PitchPlayer::OnPlayerEndOfClip() {
    // The clip stays open, so the repeat needs no new OpenFile().
    _player->Stop();
    _player->Play();
}

} // namespace ocarina
