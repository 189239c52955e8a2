/*
 * Records from the shared microphone into buffers that the caller lends and gets back through a
 * listener. The order is `Construct`, `Prepare`, then `AddBuffer` and `Start`, either of them
 * first. While recording, `_awaitNextBuffer` sets `_bufferFull` to the moment when the front
 * buffer's sound is complete, and `_fillNextBuffer` reads that sound, moves `_position` past it
 * and waits for the next.
 */
#include "platform/media/AudioIn.h"

#include "platform/media/Microphone.h"

#include <algorithm>
#include <cmath>

namespace Tizen::Media {
namespace {

constexpr int minSampleRate = 8000;
constexpr int maxSampleRate = 48000;
constexpr int buffersPerSecond = 25;
/// Sound that the UI thread was too busy to take for this long is dropped.
constexpr std::chrono::milliseconds maxBacklog(250);

// Silence becomes 128 and -1 becomes 0; +1 would give 256 and is clamped to 255.
std::uint8_t toUnsigned8(float sample) {
    return static_cast<std::uint8_t>(std::clamp(std::round(128 + sample * 128), 0.0f, 255.0f));
}

} // namespace

AudioIn::~AudioIn() {
    Stop();
}

result AudioIn::Construct(IAudioInEventListener& listener) {
    _listener = &listener;
    return Result::Success;
}

result AudioIn::Prepare(AudioInputDevice, AudioSampleType, AudioChannelType channels, int sampleRate) {
    if (!_listener || _state != AudioInState::Initialized) {
        return Result::InvalidState;
    }
    if (sampleRate < minSampleRate || sampleRate > maxSampleRate) {
        return Result::InvalidArgument;
    }
    _channelCount = static_cast<int>(channels);
    _sampleRate = sampleRate;
    _state = AudioInState::Prepared;
    return Result::Success;
}

result AudioIn::Unprepare() {
    if (_state != AudioInState::Prepared && _state != AudioInState::Stopped) {
        return Result::InvalidState;
    }
    _buffers.clear();
    _state = AudioInState::Initialized;
    return Result::Success;
}

// In bytes, one for each sample: 44100 Hz in stereo gives 44100 / 25 * 2 = 3528, or 40 ms of
// sound.
int AudioIn::GetMinBufferSize() const {
    return _sampleRate / buffersPerSecond * _channelCount;
}

result AudioIn::AddBuffer(Base::ByteBuffer& buffer) {
    if (_state == AudioInState::Initialized) {
        return Result::InvalidState;
    }
    if (buffer.GetCapacity() < GetMinBufferSize()) {
        return Result::InvalidArgument;
    }
    // Only the address is kept, so the buffer must live until the listener gets it or `Unprepare`
    // drops it.
    _buffers.push_back(&buffer);
    _awaitNextBuffer();
    return Result::Success;
}

result AudioIn::Start() {
    if (_state != AudioInState::Prepared && _state != AudioInState::Stopped) {
        return Result::InvalidState;
    }
    platform::Microphone::instance().open(_sampleRate);
    _state = AudioInState::Recording;
    _position = platform::Clock::now();
    _awaitNextBuffer();
    return Result::Success;
}

result AudioIn::Stop() {
    if (_state != AudioInState::Recording) {
        return Result::InvalidState;
    }
    platform::Microphone::instance().close();
    _bufferFull.cancel();
    _state = AudioInState::Stopped;
    return Result::Success;
}

void AudioIn::_awaitNextBuffer() {
    if (_state == AudioInState::Recording && !_buffers.empty()) {
        // A position 400 ms old jumps to 250 ms ago, which skips 150 ms of sound.
        _position = std::max(_position, platform::Clock::now() - maxBacklog);
        _bufferFull.setAt(_position + _durationOf(*_buffers.front()));
    }
}

void AudioIn::_fillNextBuffer() {
    Base::ByteBuffer& buffer = *_buffers.front();
    _buffers.pop_front();

    int const frameCount = buffer.GetCapacity() / _channelCount;
    _samples.resize(frameCount);
    platform::Microphone::instance().read(_position, _samples);
    buffer.SetLimit(frameCount * _channelCount);
    auto byte = buffer.GetBytes().begin();
    for (float const sample : _samples) {
        byte = std::fill_n(byte, _channelCount, toUnsigned8(sample));
    }

    _position += _durationOf(buffer);
    _awaitNextBuffer();
    // Comes last, with the buffer already out of the queue, so that the listener can add it again
    // or stop the recording.
    _listener->OnAudioInBufferIsFilled(buffer);
}

platform::Clock::duration AudioIn::_durationOf(Base::ByteBuffer const& buffer) const {
    // Whole frames are taken as seconds and divided afterwards, which keeps the fraction: 3528
    // bytes in stereo are 1764 frames, and 1764 s / 44100 is 40 ms.
    return platform::Clock::duration(std::chrono::seconds(buffer.GetCapacity() / _channelCount)) /
           _sampleRate;
}

} // namespace Tizen::Media
