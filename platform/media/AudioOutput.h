#pragma once

#include "platform/host/Deadline.h"
#include "platform/media/Wav.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace platform {

/// The loudspeaker of the media players: mixes their sounds on a thread of its own, for the sound device and
/// for OSP_AUDIO_OUT. Without a device it keeps time by the clock. It runs from a sound's start until some
/// time after the last one's end, and throughout while it records. UI thread only.
class AudioOutput {
public:
    static constexpr int sampleRate = 44100;
    static constexpr int channelCount = 2;

    /// One sound being played. `onEnd` is called on the mixer's thread, never after `stop` has returned.
    struct Voice {
        void const* owner = nullptr;
        std::shared_ptr<Sound const> sound;
        double frame = 0;
        float gain = 1;
        std::function<void()> onEnd;
    };

    static std::shared_ptr<AudioOutput> acquire();
    AudioOutput();
    ~AudioOutput();

    void play(Voice voice);
    void setGain(void const* owner, float gain);
    /// Fades the owner's sound out within a few milliseconds, since cutting it off would click.
    void stop(void const* owner);

private:
    /// Opens what isn't open, or no longer.
    void _keepRunning();
    void _halt();
    void _finishClosing();
    void _haltIfSilent();
    bool _openDevice();
    void _runWithoutDevice();
    void _mix(std::span<std::int16_t> block);

    std::mutex _mutex;          ///< Guards the next three.
    std::vector<Voice> _voices; ///< One without an owner is fading out.
    bool _hasSounded = false;   ///< Since the last look.
    bool _isHalting = false;
    std::condition_variable _halting;
    WavWriter _recording;
    bool _isRecording = false;
    std::uint32_t _device = 0;
    bool _isDeviceMissing = false;
    bool _hasHadDevice = false;
    /// Closes the last device, which takes as long as the sound server has sound in store: up to seconds.
    std::thread _closing;
    std::thread _clockThread;
    Deadline _nextLook{[this] { _haltIfSilent(); }};
};

} // namespace platform
