#pragma once

#include <tremor/ivorbiscodec.h>

#include <cstddef>
#include <cstdint>
#include <span>

namespace sound2 {

/// Turns one Ogg Vorbis stream, fed in pieces of any size, into interleaved 16-bit samples. Each voice has
/// one.
class SoundDataOggDecoder {
public:
    SoundDataOggDecoder() = default;
    SoundDataOggDecoder(SoundDataOggDecoder const&) = delete;
    SoundDataOggDecoder& operator=(SoundDataOggDecoder const&) = delete;
    ~SoundDataOggDecoder() { endStream(); }

    /// Forgets the previous stream, if there was one.
    void beginStream();
    void endStream();

    /// Takes all of `bytes`, writes the samples that are complete now to `room`, and gives their number.
    size_t decode(std::span<std::byte const> bytes, std::span<int16_t> room);

    /// The room ran out: there is more to be had without further bytes.
    bool hasPendingSamples() const { return _hasPendingSamples; }

    /// The stream's headers were bad, which is logged. It gives no samples.
    bool hasFailed() const { return _stage == Stage::Failed; }

private:
    enum class Stage { Closed, Headers, Audio, Failed };

    bool _feed(std::span<std::byte const> bytes);
    bool _takePacket(ogg_packet& packet);
    bool _takePage(ogg_page& page);
    void _readHeaders();

    /// Moves what the synthesis has ready to `room`, and shrinks that; false when it doesn't fit.
    bool _takeSamples(std::span<int16_t>& room);

    Stage _stage = Stage::Closed;
    bool _isStreamStarted = false;
    bool _hasPendingSamples = false;
    uint32_t _headerCount = 0;

    ogg_sync_state _sync;
    ogg_stream_state _stream;
    vorbis_info _info;
    vorbis_comment _comment;
    vorbis_dsp_state _dsp;
    vorbis_block _block;
};

} // namespace sound2
