/*
 * Turns raw microphone buffers into two figures, a peak and a rate of zero crossings, for one
 * listener. Construct() prepares the device and queues the buffers, and must succeed before
 * Start(). Each filled buffer is measured in OnAudioInBufferIsFilled() and then queued again, so
 * the same few buffers go round for as long as recording lasts.
 */
#include "apps/ocarina/MikeInputCheck.h"

#include "apps/ocarina/NLib.h"

namespace ocarina {
namespace {

constexpr int sampleRate = 8000;
constexpr int bytesPerFrame = 2;
constexpr int quietBandLow = 125;
constexpr int quietBandHigh = 130;
/// The stretch of time that the crossing rate takes a buffer for.
constexpr float secondsPerBuffer = 0.12727273f;

} // namespace

MikeInputCheck::~MikeInputCheck() {
    // Recording ends before the device is unprepared.
    Stop();
    _audioIn.Unprepare();
}

result MikeInputCheck::Construct() {
    if (result const constructed = _audioIn.Construct(*this); IsFailed(constructed)) {
        return constructed;
    }
    result const prepared = _audioIn.Prepare(AudioInputDevice::Microphone, AudioSampleType::Unsigned8,
                                             AudioChannelType::Stereo, sampleRate);
    if (IsFailed(prepared)) {
        return prepared;
    }
    for (ByteBuffer& buffer : _buffers) {
        if (result const allocated = buffer.Construct(_audioIn.GetMinBufferSize()); IsFailed(allocated)) {
            return allocated;
        }
        _audioIn.AddBuffer(buffer);
    }
    return Result::Success;
}

result MikeInputCheck::Start() {
    result const started = _audioIn.Start();
    if (!IsFailed(started)) {
        _startTick = NLib::GetTicks();
    }
    return started;
}

void MikeInputCheck::Stop() {
    // Makes a stop without a running recording harmless, as in the destructor.
    if (_audioIn.GetState() == AudioInState::Recording) {
        _audioIn.Stop();
    }
}

int MikeInputCheck::Classify(int sample) {
    // Both limits belong to the quiet band: 124 gives -1, 125 to 130 give 0, and 131 gives 1.
    return sample < quietBandLow ? -1 : sample > quietBandHigh ? 1 : 0;
}

void MikeInputCheck::OnAudioInBufferIsFilled(ByteBuffer& buffer) {
    int peak = 0;
    int crossings = 0;
    int previousSign = 0;
    // The first channel is enough.
    for (int i = 0; i < buffer.GetLimit(); i += bytesPerFrame) {
        std::uint8_t sample = 0;
        buffer.GetByte(i, sample);
        peak = std::max<int>(peak, sample);
        if (int const sign = Classify(sample); sign != 0) {
            // Quiet samples leave `previousSign` alone, so 100, 128, 140 counts as one crossing.
            // The first loud sample counts as none, because `previousSign` is still 0.
            crossings += sign == -previousSign;
            previousSign = sign;
        }
    }
    if (_listener) {
        // Fourteen crossings in a buffer give about 110 per second.
        _listener->OnMikeLevel(peak, static_cast<float>(crossings) / secondsPerBuffer);
    }
    buffer.Clear();
    _audioIn.AddBuffer(buffer);
}

} // namespace ocarina
