#pragma once

#include "sound2/core/SoundDataOggDecoder.h"
#include "sound2/core/openal/SourceProvider.h"
#include "sound2/streamer/StreamerCursor.h"

namespace sound2 {

class OpenALDevice;

/// A voice that streams its sound through one OpenAL source and two buffers. It never waits for the streamer:
/// a buffer that can't be filled is tried again in the next frame.
class SoundInstanceOAL final : public SoundInstance {
public:
    explicit SoundInstanceOAL(OpenALDevice& device) : _device(device) {}

    /// Keeps `source` until the voice ends.
    void init(SoundInstanceParams const& params, SoundData& header, ALuint source);

private:
    static constexpr uint32_t bufferCount = 2;

    using Buffers = cstl::VectorFixArray<ALuint, bufferCount>;

    /// Does nothing: `update` starts the source, once its gain is set and its buffers are filled.
    void play() override {}
    void pause() override;
    void stop() override;
    bool update() override;
    void setVolume(float gain) override;
    void setPitch(float ratio) override;

    void _acquireVoiceResources(ALuint source);
    /// Gives the source, and the voice itself, back to the device.
    void _releaseVoiceResources();

    bool _isOgg() const;
    ALint _querySource(ALenum what) const;

    void _beginPass();
    bool _isPassOver() const;

    void _unqueueProcessedBuffers();
    void _fillBuffers();
    bool _fill(ALuint buffer);
    bool _upload(ALuint buffer, std::span<std::byte const> samples);
    /// Ends a sound that can't be read, decoded or played, rather than failing again in every frame.
    void _giveUp();
    /// The voice of such a sound is silent for a second, or a continuous container could come back to it in
    /// every frame.
    bool _isResting() const;

    OpenALDevice& _device;
    ALuint _source = invalidSource;
    ALuint _buffers[bufferCount] = {};
    Buffers _freeBuffers;

    StreamerCursor _streamCursor;
    SoundDataOggDecoder _decoder;
    std::optional<uint32_t> _giveUpTime;

    /// The part of the stream that lies in the header, until the decoder has had it.
    std::span<std::byte const> _leadingBytes;
};

} // namespace sound2
