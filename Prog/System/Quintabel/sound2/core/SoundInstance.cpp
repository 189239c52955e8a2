/*
 * Holds the state of a voice, and calls the device's methods only for what has changed. Between
 * start() and end() a voice is Ready, Playing or Paused; Stopped means idle, and makes a second
 * end() do nothing.
 */
#include "sound2/core/SoundInstance.h"

#include <utility>

namespace sound2 {
namespace {

/// Stores the value, and answers whether it is a new one.
bool changes(std::optional<float>& applied, float value) {
    return std::exchange(applied, value) != value;
}

} // namespace

void SoundInstance::start(SoundInstanceParams const& params, SoundData& header) {
    _state = State::Ready;
    _params = params;
    _header = &header;
    // An empty optional differs from every value, so the first setOutputs() reaches the device
    // with all three.
    _appliedGain = _appliedPitch = _appliedLowPass = std::nullopt;
    // The first pass counts too: a loopCount of 3 leaves 2 repetitions.
    takeLoopPass();
    setOutputBus(params.busIndex);
}

bool SoundInstance::takeLoopPass() {
    if (!hasLoopPass()) {
        return false;
    }
    _params.loopCount -= !_params.infiniteLoop;
    return true;
}

void SoundInstance::end(VoiceEnd end) {
    if (std::exchange(_state, State::Stopped) == State::Stopped) {
        return;
    }
    unlink();
    release();
    _header = nullptr;
    // The owner is told last, when the voice is already idle and its parameters are emptied.
    std::exchange(_params, {}).owner->onVoiceEnded(end);
}

void SoundInstance::setOutputs(float gain, float pitchRatio, float lowPass) {
    if (changes(_appliedGain, gain)) {
        setVolume(gain);
    }
    if (changes(_appliedPitch, pitchRatio)) {
        setPitch(pitchRatio);
    }
    if (changes(_appliedLowPass, lowPass)) {
        setLowPass(lowPass);
    }
}

void SoundInstance::setPlaying(bool isPlaying) {
    State const state = isPlaying ? State::Playing : State::Paused;
    if (std::exchange(_state, state) != state) {
        isPlaying ? play() : pause();
    }
}

} // namespace sound2
