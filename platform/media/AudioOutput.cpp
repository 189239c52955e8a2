#include "platform/media/AudioOutput.h"

#include "platform/base/Log.h"
#include "platform/host/Deadline.h"
#include "platform/host/Environment.h"

#include <SDL.h>

#include <algorithm>
#include <array>

namespace platform {
namespace {

constexpr int framesPerBlock = 441;
constexpr std::chrono::milliseconds blockDuration(1000 * framesPerBlock / AudioOutput::sampleRate);
constexpr int deviceBufferFrames = 512;
/// A voice at full gain takes 8 ms to fade out.
constexpr float fadePerFrame = 1 / (0.008f * AudioOutput::sampleRate);

bool hasEnded(AudioOutput::Voice const& voice) {
    return voice.frame >= static_cast<double>(voice.sound->frameCount()) || (!voice.owner && voice.gain <= 0);
}

void addVoice(AudioOutput::Voice& voice, std::span<std::int16_t> block) {
    constexpr float fullScale = 32767;
    double const step = static_cast<double>(voice.sound->sampleRate) / AudioOutput::sampleRate;
    for (size_t i = 0; i < block.size() && !hasEnded(voice); voice.frame += step) {
        for (int channel = 0; channel < AudioOutput::channelCount; ++channel, ++i) {
            float const sum = block[i] + voice.sound->sampleAt(voice.frame, channel) * voice.gain * fullScale;
            block[i] = static_cast<std::int16_t>(std::clamp(sum, -fullScale, fullScale));
        }
        if (!voice.owner) {
            voice.gain -= fadePerFrame;
        }
    }
}

} // namespace

std::shared_ptr<AudioOutput> AudioOutput::acquire() {
    static std::weak_ptr<AudioOutput> shared;
    auto output = shared.lock();
    if (!output) {
        shared = output = std::make_shared<AudioOutput>();
    }
    return output;
}

AudioOutput::AudioOutput() {
    if (std::string const path = environment::audioOutPath(); !path.empty()) {
        _recording.open(path, sampleRate, channelCount);
    }
    if (environment::isHeadless() || !_openDevice()) {
        _clockThread = std::thread([this] { _runWithoutDevice(); });
    }
}

AudioOutput::~AudioOutput() {
    if (_device) {
        SDL_CloseAudioDevice(_device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return;
    }
    {
        std::lock_guard lock(_mutex);
        _isClosing = true;
    }
    _closing.notify_one();
    _clockThread.join();
}

void AudioOutput::play(Voice voice) {
    std::lock_guard lock(_mutex);
    _voices.push_back(std::move(voice));
}

void AudioOutput::setGain(void const* owner, float gain) {
    std::lock_guard lock(_mutex);
    for (Voice& voice : _voices) {
        if (voice.owner == owner) {
            voice.gain = gain;
        }
    }
}

void AudioOutput::stop(void const* owner) {
    std::lock_guard lock(_mutex);
    for (Voice& voice : _voices) {
        if (voice.owner == owner) {
            voice.owner = nullptr;
        }
    }
}

bool AudioOutput::_openDevice() {
    SDL_AudioSpec format{};
    format.freq = sampleRate;
    format.format = AUDIO_S16SYS;
    format.channels = channelCount;
    format.samples = deviceBufferFrames;
    format.userdata = this;
    format.callback = [](void* self, Uint8* bytes, int size) {
        static_cast<AudioOutput*>(self)->_mix(
            {reinterpret_cast<std::int16_t*>(bytes), size / sizeof(std::int16_t)});
    };
    bool const hasAudio = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    _device = hasAudio ? SDL_OpenAudioDevice(nullptr, false, &format, nullptr, 0) : 0;
    if (!_device) {
        log(logTag, "there is no sound device, so nothing will be heard (%s)", SDL_GetError());
        if (hasAudio) {
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        }
        return false;
    }
    SDL_PauseAudioDevice(_device, false);
    return true;
}

void AudioOutput::_runWithoutDevice() {
    std::array<std::int16_t, framesPerBlock * channelCount> block;
    for (auto due = Clock::now() + blockDuration;; due += blockDuration) {
        _mix(block);
        std::unique_lock lock(_mutex);
        if (_closing.wait_until(lock, due, [this] { return _isClosing; })) {
            return;
        }
    }
}

void AudioOutput::_mix(std::span<std::int16_t> block) {
    std::ranges::fill(block, 0);
    {
        std::lock_guard lock(_mutex);
        for (Voice& voice : _voices) {
            addVoice(voice, block);
            if (voice.owner && hasEnded(voice)) {
                voice.onEnd();
            }
        }
        std::erase_if(_voices, hasEnded);
    }
    _recording.write(block);
}

} // namespace platform
