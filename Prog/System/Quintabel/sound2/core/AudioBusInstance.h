#pragma once

#include "sound2/data/AudioBus.h"

namespace sound2 {

/// The level of one bus, for a device that has a mixing graph to derive from. OpenAL plays every voice
/// directly and registers none, so in the game the actions on buses do nothing. Updating thread only, with a
/// project installed.
class AudioBusInstance {
public:
    AudioBusInstance() = default;
    AudioBusInstance(AudioBusInstance const&) = delete;
    AudioBusInstance& operator=(AudioBusInstance const&) = delete;
    virtual ~AudioBusInstance();

    /// Null for a bus without an instance.
    static AudioBusInstance* find(uint32_t busIndex);

    /// Makes this the instance of a bus, at the volume that the project gives it, until it is destroyed. It
    /// must not outlast the project. False when the project or the table has no such bus.
    bool registerAs(uint16_t busIndex);

    void setVolume(float decibels);
    void resetVolume();

    /// A bypassed effect takes its output gain out of the bus's level.
    void setEffectBypass(uint32_t slot, bool bypass);

protected:
    virtual void onRegister() {}
    virtual void applyVolume(float /*gain*/) {}
    virtual bool applyEffectBypass(uint32_t /*slot*/, bool /*bypass*/) { return true; }
    virtual float initialEffectsGain() const { return 0; }

private:
    static inline std::array<AudioBusInstance*, 32> _audioBusInstances{};

    AudioBus const* _bus = nullptr;
    std::array<bool, AudioBus::effectSlotCount> _isBypassed{};
    float _effectsGainDb = 0;
    float _volumeDb = 0;
};

} // namespace sound2
