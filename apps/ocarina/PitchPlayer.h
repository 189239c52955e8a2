#pragma once

#include "apps/ocarina/PlatformNames.h"

namespace ocarina {

/// Sounds one note by repeating its sample from the data folder, at the phone's ringtone volume.
class PitchPlayer final : public IPlayerEventListener {
public:
    ~PitchPlayer() override;

    void Construct();

    /// Starts the note from its beginning, even if it is already sounding. Semitone 0 is C.
    void SetPitch(int octave, int semitone);
    void PlayCurrentPitch();
    /// A file that cannot be played leaves silence.
    void PlayFile(String const& fileName);
    void Stop();

    /// Of the current note; C4's for a note that has no sample.
    String GetFileName() const;

    void OnPlayerEndOfClip() override;

private:
    std::unique_ptr<Player> _player;
    int _octave = 4;
    int _semitone = 0;
};

} // namespace ocarina
