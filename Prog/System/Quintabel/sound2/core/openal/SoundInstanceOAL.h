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

    void play() override { _stream(); }
    void pause() override;
    void update() override;
    void release() override;
    void setVolume(float gain) override;
    void setPitch(float ratio) override;

    bool _isOgg() const;
    ALint _querySource(ALenum what) const;

    void _beginPass();
    bool _isPassOver() const;

    /// Keeps the buffers filled and, while the voice plays, the source running.
    void _stream();
    void _unqueueProcessedBuffers();
    void _fillBuffers();
    bool _fill(ALuint buffer);

    /// Appends the next piece of the sound to the `size` bytes that are there. False when there is none yet.
    bool _readPiece(size_t& size);
    void _decode(std::span<std::byte const> bytes, size_t& size);

    /// For a sound that can't be read, decoded or played: ends it after what is queued.
    void _fail();

    OpenALDevice& _device;
    ALuint _source = invalidSource;
    ALuint _buffers[bufferCount] = {};
    Buffers _freeBuffers;

    StreamerCursor _streamCursor;
    SoundDataOggDecoder _decoder;
    bool _hasFailed = false;

    /// The part of the stream that lies in the header, until the decoder has had it.
    std::span<std::byte const> _leadingBytes;
};

} // namespace sound2
