/*
 * Keeps the level of a bus as two parts in decibels, the volume last set and the gain of its
 * effects, and hands the device the gain made from their sum. registerAs() must succeed before the
 * other calls on an instance, which read the bus through _bus.
 */
#include "sound2/core/AudioBusInstance.h"

#include "sound2/data/SoundProject.h"

namespace sound2 {

AudioBusInstance::~AudioBusInstance() {
    // An instance that was never registered isn't in the table, and changes nothing here.
    std::ranges::replace(_audioBusInstances, this, nullptr);
}

AudioBusInstance* AudioBusInstance::find(uint32_t busIndex) {
    return busIndex < _audioBusInstances.size() ? _audioBusInstances[busIndex] : nullptr;
}

bool AudioBusInstance::registerAs(uint16_t busIndex) {
    auto const& buses = SoundProject::current()->buses;
    if (busIndex >= buses.size() || busIndex >= _audioBusInstances.size()) {
        return false;
    }
    onRegister();
    _bus = &buses[busIndex];
    _audioBusInstances[busIndex] = this;
    _effectsGainDb = initialEffectsGain();
    resetVolume();
    return true;
}

void AudioBusInstance::setVolume(float decibels) {
    _volumeDb = decibels;
    applyVolume(gainOfDecibels(_effectsGainDb + _volumeDb));
}

void AudioBusInstance::resetVolume() {
    setVolume(_bus->defaults.volumeDb);
}

void AudioBusInstance::setEffectBypass(uint32_t slot, bool bypass) {
    uint16_t const effect = _bus->effects[slot];
    // The comparison keeps a repeated request from taking the same gain out twice.
    if (effect != AudioBus::noEffect && _isBypassed[slot] != bypass && applyEffectBypass(slot, bypass)) {
        _isBypassed[slot] = bypass;
        float const gain = SoundProject::current()->effects[effect]->getOutputGain();
        _effectsGainDb += bypass ? -gain : gain;
        setVolume(_volumeDb);
    }
}

} // namespace sound2
