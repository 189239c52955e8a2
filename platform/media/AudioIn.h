#pragma once

#include "platform/base/ByteBuffer.h"
#include "platform/host/Deadline.h"

#include <deque>

namespace Tizen::Media {

enum class AudioInputDevice { Microphone = 0 };
enum class AudioSampleType { Unsigned8 = 1 };
enum class AudioChannelType { Mono = 1, Stereo = 2 };
enum class AudioInState { Initialized = 0, Prepared = 1, Recording = 2, Stopped = 3 };

class IAudioInEventListener {
public:
    virtual ~IAudioInEventListener() = default;
    /// `buffer` has left the queue, and its limit tells how much was recorded.
    virtual void OnAudioInBufferIsFilled(Base::ByteBuffer& buffer) = 0;
};

/// Records from the microphone into the caller's buffers, in the order they were added. UI thread only, and
/// one recorder at a time. A call that the state does not allow answers `InvalidState`.
class AudioIn {
public:
    ~AudioIn();

    result Construct(IAudioInEventListener& listener);
    result Prepare(AudioInputDevice device, AudioSampleType sampleType, AudioChannelType channels,
                   int sampleRate);
    /// Forgets the queued buffers.
    result Unprepare();

    /// In bytes, for the prepared format.
    int GetMinBufferSize() const;
    /// `buffer` must outlive its stay in the queue. It stays there while the recorder is stopped.
    result AddBuffer(Base::ByteBuffer& buffer);

    result Start();
    result Stop();
    AudioInState GetState() const { return _state; }

private:
    void _awaitNextBuffer();
    void _fillNextBuffer();
    platform::Clock::duration _durationOf(Base::ByteBuffer const& buffer) const;

    IAudioInEventListener* _listener = nullptr;
    AudioInState _state = AudioInState::Initialized;
    int _channelCount = 1;
    int _sampleRate = 0;
    std::deque<Base::ByteBuffer*> _buffers;
    /// When the sound of the next buffer begins.
    platform::Clock::time_point _position;
    std::vector<float> _samples;
    platform::Deadline _bufferFull{[this] { _fillNextBuffer(); }};
};

} // namespace Tizen::Media
