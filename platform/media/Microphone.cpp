/*
 * Fills the caller's block by adding up SDL's captured sound, an injected recording and random
 * noise. `open` comes before `read`, because the recording is stepped through at the rate set
 * there. `read` also looks after the device: it notices a loss and tries to reopen, at most once a
 * second while that fails.
 */
#include "platform/media/Microphone.h"

#include "platform/base/Log.h"
#include "platform/host/Environment.h"

#include <SDL.h>

#include <algorithm>

namespace platform {

Microphone& Microphone::instance() {
    static Microphone microphone;
    return microphone;
}

void Microphone::inject(std::shared_ptr<Sound const> sound) {
    _injected = std::move(sound);
    _injectedAt = Clock::now();
}

void Microphone::open(int sampleRate) {
    close();
    _sampleRate = sampleRate;
    // Once a device was missing, later calls neither look for one nor log again.
    if (!environment::isHeadless() && !_isDeviceMissing && !_openDevice()) {
        log(logTag, "there is no microphone; hold the space bar to blow (%s)", SDL_GetError());
        _isDeviceMissing = true;
    }
}

bool Microphone::_openDevice() {
    SDL_AudioSpec format{};
    format.freq = _sampleRate;
    format.format = AUDIO_F32SYS;
    format.channels = 1;
    format.samples = 256;
    bool const hasAudio = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    // With no callback set, SDL queues what it captures, and `_readDevice` fetches it from there.
    _device = hasAudio ? SDL_OpenAudioDevice(nullptr, true, &format, nullptr, 0) : 0;
    if (_device) {
        SDL_PauseAudioDevice(_device, false);
    } else if (hasAudio) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    return _device;
}

void Microphone::_recoverDevice() {
    constexpr std::chrono::seconds attemptInterval(1);
    Clock::time_point const now = Clock::now();
    if (_device && SDL_GetAudioDeviceStatus(_device) == SDL_AUDIO_STOPPED) {
        log(logTag, "the microphone has gone away, so it is opened again");
        close();
        // Set after `close`, which clears it; the current time makes the next step try at once.
        _nextAttempt = now;
    }
    if (_nextAttempt && *_nextAttempt <= now) {
        _nextAttempt = _openDevice() ? std::nullopt : std::optional(now + attemptInterval);
    }
}

void Microphone::close() {
    // Otherwise `read` would reopen a microphone that the caller has closed.
    _nextAttempt.reset();
    if (_device) {
        SDL_CloseAudioDevice(_device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        _device = 0;
    }
}

void Microphone::read(Clock::time_point start, std::span<float> samples) {
    std::ranges::fill(samples, 0.0f);
    _recoverDevice();
    if (_device) {
        _readDevice(samples);
    }
    if (_injected) {
        // Half a second after the injection, a recording of 8000 Hz is read from frame 4000 on.
        // Past its end, `sampleAt` adds 0.
        double seconds = std::chrono::duration<double>(start - _injectedAt).count();
        for (float& sample : samples) {
            sample += _injected->sampleAt(seconds * _injected->sampleRate, 0);
            seconds += 1.0 / _sampleRate;
        }
    }
    if (_isBlowing) {
        constexpr float breathLevel = 0.7f;
        std::uniform_real_distribution<float> breath(-breathLevel, breathLevel);
        for (float& sample : samples) {
            sample += breath(_noise);
        }
    }
}

void Microphone::_readDevice(std::span<float> samples) {
    auto const size = static_cast<Uint32>(samples.size_bytes());
    // The device has a clock of its own; a backlog would be heard as delay.
    constexpr Uint32 maxBacklog = 3;
    // Each pass overwrites the one before, which drops the oldest sound. With five blocks waiting,
    // the first is dropped, the second is kept and three stay queued. When less than a block is
    // waiting, the rest keeps the zeros from `read`.
    do {
        SDL_DequeueAudio(_device, samples.data(), size);
    } while (SDL_GetQueuedAudioSize(_device) > maxBacklog * size);
}

} // namespace platform
