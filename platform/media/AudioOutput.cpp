/*
 * Mixes the queued voices into blocks of 16-bit stereo, either when SDL's callback asks for one
 * or, without a device, on a clock thread. Both ways lead to `_mix`, which alone advances voices
 * and removes them; the UI thread adds them and changes their gain or owner, under `_mutex`.
 * `_keepRunning` brings up the device or the clock thread, and a timer halts it once nothing has
 * sounded since the last look.
 */
#include "platform/media/AudioOutput.h"

#include "platform/base/Log.h"
#include "platform/host/Deadline.h"
#include "platform/host/Environment.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <utility>

namespace platform {
namespace {

constexpr int framesPerBlock = 441;
constexpr std::chrono::milliseconds blockDuration(1000 * framesPerBlock / AudioOutput::sampleRate);
constexpr int deviceBufferFrames = 512;
/// An open device costs some hundred wake-ups a second, here and in the sound server.
constexpr std::chrono::seconds silenceBeforeHalt(1);
/// A voice at full gain takes 8 ms to fade out.
constexpr float fadePerFrame = 1 / (0.008f * AudioOutput::sampleRate);

// A voice with an owner lasts until its sound runs out, even at gain 0. Without one, a finished
// fade ends it too.
bool hasEnded(AudioOutput::Voice const& voice) {
    return voice.frame >= static_cast<double>(voice.sound->frameCount()) || (!voice.owner && voice.gain <= 0);
}

void addVoice(AudioOutput::Voice& voice, std::span<std::int16_t> block) {
    constexpr float fullScale = 32767;
    // A sound of 22050 Hz advances by half a frame for each frame of output.
    double const step = static_cast<double>(voice.sound->sampleRate) / AudioOutput::sampleRate;
    for (size_t i = 0; i < block.size() && !hasEnded(voice); voice.frame += step) {
        for (int channel = 0; channel < AudioOutput::channelCount; ++channel, ++i) {
            float const sum = block[i] + voice.sound->sampleAt(voice.frame, channel) * voice.gain * fullScale;
            block[i] = static_cast<std::int16_t>(std::clamp(sum, -fullScale, fullScale));
        }
        // The fade starts from the current gain: at 0.5 it lasts about 4 ms.
        if (!voice.owner) {
            voice.gain -= fadePerFrame;
        }
    }
}

} // namespace

// Only a weak reference is kept here, so the output ends with its last user and a later call makes
// a new one.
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
        _isRecording = _recording.open(path, sampleRate, channelCount);
    }
    if (_isRecording) {
        // The pauses belong to the recording.
        _keepRunning();
    }
}

AudioOutput::~AudioOutput() {
    _halt();
    // `_halt` leaves the closing to a thread, which must be joined before its `std::thread` is
    // destroyed.
    _finishClosing();
}

void AudioOutput::play(Voice voice) {
    {
        std::lock_guard lock(_mutex);
        _voices.push_back(std::move(voice));
    }
    // Called without the lock, since `_halt` may take it.
    _keepRunning();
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
    // `_mix` calls `onEnd` under this lock and only for a voice with an owner, so no call is
    // running or can follow once this returns.
    std::lock_guard lock(_mutex);
    for (Voice& voice : _voices) {
        if (voice.owner == owner) {
            voice.owner = nullptr;
        }
    }
}

void AudioOutput::_keepRunning() {
    bool const isLost = _device && SDL_GetAudioDeviceStatus(_device) == SDL_AUDIO_STOPPED;
    if (isLost) {
        log(logTag, "the sound device has gone away, so it is opened again");
    }
    // One that never was isn't looked for with every sound: that takes time, and ALSA logs a page each time.
    bool const isSilent = environment::isHeadless() || (_isDeviceMissing && !_hasHadDevice);
    // After a device has once worked, a clock thread that stands in for it is stopped here, so
    // that the device is tried again.
    if (isLost || (_isDeviceMissing && !isSilent)) {
        _halt();
    }
    if (!_device && !_clockThread.joinable() && (isSilent || !_openDevice())) {
        _clockThread = std::thread([this] { _runWithoutDevice(); });
    }
    if (!_isRecording && !_nextLook.isSet()) {
        _nextLook.setAfter(silenceBeforeHalt);
    }
}

void AudioOutput::_halt() {
    if (_device) {
        // Assigning to `_closing` while it is still joinable would end the program.
        _finishClosing();
        // From here on the device plays silence, without asking us for it.
        SDL_PauseAudioDevice(_device, true);
        _closing = std::thread(SDL_CloseAudioDevice, std::exchange(_device, 0));
    } else if (_clockThread.joinable()) {
        {
            // Without the lock, the flag could be set between the thread's check and its sleep,
            // and the wake-up be missed.
            std::lock_guard lock(_mutex);
            _isHalting = true;
        }
        _halting.notify_one();
        _clockThread.join();
        _isHalting = false;
    }
}

void AudioOutput::_finishClosing() {
    if (_closing.joinable()) {
        _closing.join();
        // Matches the call in `_openDevice`. SDL counts them, so a device opened meanwhile keeps
        // its subsystem.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
}

void AudioOutput::_haltIfSilent() {
    std::unique_lock lock(_mutex);
    // The flag is cleared even when voices remain, and it catches a short sound that came and went
    // between two looks.
    bool const isNeeded = std::exchange(_hasSounded, false) || !_voices.empty();
    lock.unlock();
    if (isNeeded) {
        _keepRunning();
    } else {
        _halt();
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
    bool const wasMissing = std::exchange(_isDeviceMissing, !_device);
    if (!_device) {
        if (!wasMissing) {
            log(logTag, "there is no sound device, so nothing will be heard (%s)", SDL_GetError());
        }
        if (hasAudio) {
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        }
        return false;
    }
    _hasHadDevice = true;
    SDL_PauseAudioDevice(_device, false);
    return true;
}

void AudioOutput::_runWithoutDevice() {
    std::array<std::int16_t, framesPerBlock * channelCount> block;
    // Adding to `due` rather than to the current time keeps delays from piling up.
    for (auto due = Clock::now() + blockDuration;; due += blockDuration) {
        _mix(block);
        std::unique_lock lock(_mutex);
        if (_halting.wait_until(lock, due, [this] { return _isHalting; })) {
            return;
        }
    }
}

void AudioOutput::_mix(std::span<std::int16_t> block) {
    std::ranges::fill(block, 0);
    {
        std::lock_guard lock(_mutex);
        _hasSounded |= !_voices.empty();
        for (Voice& voice : _voices) {
            addVoice(voice, block);
            if (voice.owner && hasEnded(voice)) {
                // This runs under `_mutex`, so `onEnd` must not call back into `play`, `setGain`
                // or `stop`.
                voice.onEnd();
            }
        }
        std::erase_if(_voices, hasEnded);
    }
    _recording.write(block);
}

} // namespace platform
