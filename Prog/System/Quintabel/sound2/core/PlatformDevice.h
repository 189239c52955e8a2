#pragma once

#include "sound2/core/SoundInstance.h"

namespace sound2 {

inline constexpr uint32_t kMaxVoices = 28;

/// Where the sound goes, and the owner of the voices. The engine owns the device. Updating thread only.
class PlatformDevice {
public:
    virtual ~PlatformDevice() = default;

    /// A device that fails logs why, and has no voices.
    virtual bool init() = 0;
    virtual bool isInitialized() const = 0;
    virtual void term() = 0;

    /// The voices' frame. Afterwards those whose sounds are over are free.
    virtual void update() {
        for (SoundInstance& voice : busyVoices) {
            voice.update();
        }
    }

    /// Silences the device at once, and lets it go on from the same place.
    virtual void suspend() {}
    virtual void resume() {}

    /// An idle voice, ready to play the sound; null, with a line in the log, when there is none.
    virtual SoundInstance* createInstance(SoundData& header, SoundInstanceParams const& params) = 0;

    /// Oldest first. The engine adds the voices, and they leave as they end.
    cstl::SafeExclusiveBDList<SoundInstance, PlatformDevice> busyVoices;
};

} // namespace sound2
