#pragma once

#include "apps/ocarina/PlatformNames.h"
#include "platform/media/AudioIn.h"

#include <array>

namespace ocarina {

class MikeEventListener {
public:
    virtual ~MikeEventListener() = default;
    /// `peak` is the highest sample, from 0 to 255, with silence at 128.
    virtual void OnMikeLevel(int peak, float crossingRate) = 0;
};

/// Listens to the microphone, and reports how loud and how shrill each small stretch of it was.
class MikeInputCheck final : public IAudioInEventListener {
public:
    ~MikeInputCheck() override;

    void SetListener(MikeEventListener* listener) { _listener = listener; }
    result Construct();

    result Start();
    void Stop();
    /// Of the last successful start.
    long long GetStartTick() const { return _startTick; }

    /// The sample's sign; 0 in a band around silence, so that faint noise crosses nothing.
    static int Classify(int sample);

    void OnAudioInBufferIsFilled(ByteBuffer& buffer) override;

private:
    std::array<ByteBuffer, 3> _buffers;
    AudioIn _audioIn;
    MikeEventListener* _listener = nullptr;
    long long _startTick = 0;
};

} // namespace ocarina
