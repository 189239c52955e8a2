#pragma once

#include "platform/host/Deadline.h"
#include "platform/media/Sound.h"

#include <memory>
#include <optional>
#include <random>
#include <span>

namespace platform {

/// What the phone hears: the desktop's microphone, the event file's `mic` recordings and the space bar's
/// breath, added together. UI thread only.
class Microphone {
public:
    static Microphone& instance();

    /// Replaces an earlier recording. It passes by in real time, whether or not anybody listens.
    void inject(std::shared_ptr<Sound const> sound);
    void setBlowing(bool isBlowing) { _isBlowing = isBlowing; }

    /// Opens the desktop's microphone, unless headless. Its absence is logged, and leaves the other two
    /// sources.
    void open(int sampleRate);
    void close();
    /// What was heard from `start` on, from -1 to 1.
    void read(Clock::time_point start, std::span<float> samples);

private:
    bool _openDevice();
    /// A sound server that restarts takes the device away.
    void _recoverDevice();
    void _readDevice(std::span<float> samples);

    int _sampleRate = 0;
    std::uint32_t _device = 0;
    bool _isDeviceMissing = false;
    /// While the device is lost.
    std::optional<Clock::time_point> _nextAttempt;
    std::shared_ptr<Sound const> _injected;
    Clock::time_point _injectedAt;
    bool _isBlowing = false;
    std::minstd_rand _noise;
};

} // namespace platform
