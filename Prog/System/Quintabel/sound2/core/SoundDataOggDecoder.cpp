/*
 * Hands bytes to libogg, takes pages out of it and packets out of the pages, and lets Tremor turn
 * the first three packets into its set-up and the later ones into samples. The stage says how far
 * a stream has come, and so what may be called and what must be freed. Each step asks for more
 * only when the one after it has run out. Samples that don't fit stay in the synthesis for the
 * next call, which may come without bytes.
 */
#include "sound2/core/SoundDataOggDecoder.h"

#include "ovs/Log.h"

#include <algorithm>
#include <cstring>

namespace sound2 {
namespace {

constexpr char const* unitChannel = "SoundDataOggDecoder::DecoderUnit";
constexpr uint32_t vorbisHeaderCount = 3;

/// Tremor's samples have this many bits more than ours.
constexpr int extraSampleBits = 9;

} // namespace

void SoundDataOggDecoder::beginStream() {
    endStream();
    _stage = Stage::Headers;
    vorbis_info_init(&_info);
    vorbis_comment_init(&_comment);
    if (int const error = ogg_sync_init(&_sync)) {
        OVS_LOG_FATAL(unitChannel) << "Can not initializate ogg synchronization system. Error code = "
                                   << error;
        _stage = Stage::Failed;
    }
}

void SoundDataOggDecoder::endStream() {
    if (_stage == Stage::Closed) {
        return;
    }
    // Before this stage the block was never initialized, and clearing it would free wild pointers.
    // The synthesis points to the info, so it goes first.
    if (_stage == Stage::Audio) {
        vorbis_block_clear(&_block);
        vorbis_dsp_clear(&_dsp);
    }
    vorbis_comment_clear(&_comment);
    vorbis_info_clear(&_info);
    if (_isStreamStarted) {
        ogg_stream_clear(&_stream);
    }
    ogg_sync_clear(&_sync);
    _stage = Stage::Closed;
    _isStreamStarted = false;
    _hasPendingSamples = false;
    _headerCount = 0;
}

size_t SoundDataOggDecoder::decode(std::span<std::byte const> bytes, std::span<int16_t> room) {
    if (_stage == Stage::Closed || _stage == Stage::Failed || !_feed(bytes)) {
        return 0;
    }
    _readHeaders();

    size_t const size = room.size();
    ogg_packet packet;
    // Ready samples are moved out before the next packet is taken. When the room is full the loop
    // stops ahead of _takePacket(), so no packet is lost.
    while (_stage == Stage::Audio && _takeSamples(room) && _takePacket(packet)) {
        if (vorbis_synthesis(&_block, &packet) == 0) {
            vorbis_synthesis_blockin(&_dsp, &_block);
        }
    }
    return size - room.size();
}

bool SoundDataOggDecoder::_feed(std::span<std::byte const> bytes) {
    // This is how a caller asks for pending samples alone.
    if (bytes.empty()) {
        return true;
    }
    auto const size = static_cast<long>(bytes.size());
    if (char* const room = ogg_sync_buffer(&_sync, size)) {
        std::memcpy(room, bytes.data(), bytes.size());
        if (ogg_sync_wrote(&_sync, size) == 0) {
            return true;
        }
    }
    OVS_LOG_FATAL(unitChannel) << "Reading ogg page FAILED";
    return false;
}

void SoundDataOggDecoder::_readHeaders() {
    ogg_packet packet;
    while (_stage == Stage::Headers && _takePacket(packet)) {
        bool const isLast = ++_headerCount == vorbisHeaderCount;
        if (vorbis_synthesis_headerin(&_info, &_comment, &packet) != 0 ||
            (isLast && vorbis_synthesis_init(&_dsp, &_info) != 0)) {
            OVS_LOG_FATAL(unitChannel) << "Reading ogg headers FAILED";
            _stage = Stage::Failed;
        } else if (isLast) {
            vorbis_block_init(&_dsp, &_block);
            // This also ends the loop, so the first audio packet is left for decode().
            _stage = Stage::Audio;
        }
    }
}

// libogg answers -1 for a gap in the data, which is passed over, and 0 when it needs more.
bool SoundDataOggDecoder::_takePacket(ogg_packet& packet) {
    for (;;) {
        // A page may carry several packets, so those left in the stream come before a new page.
        int const result = _isStreamStarted ? ogg_stream_packetout(&_stream, &packet) : 0;
        if (result > 0) {
            return true;
        }
        if (result < 0) {
            continue;
        }
        ogg_page page;
        if (!_takePage(page)) {
            return false;
        }
        // A sound may be several streams in a row, which are all decoded with the first one's headers.
        if (ogg_page_bos(&page)) {
            if (_isStreamStarted) {
                ogg_stream_clear(&_stream);
            }
            _isStreamStarted = ogg_stream_init(&_stream, ogg_page_serialno(&page)) == 0;
        }
        // A page that can't be used is logged and passed over, and the loop goes on with the next.
        if (!_isStreamStarted || ogg_stream_pagein(&_stream, &page) != 0) {
            OVS_LOG_FATAL(unitChannel) << "Reading ogg packet FAILED";
        }
    }
}

bool SoundDataOggDecoder::_takePage(ogg_page& page) {
    int result;
    // A negative result means that libogg skipped bytes in search of a page, and can be asked
    // again at once.
    while ((result = ogg_sync_pageout(&_sync, &page)) < 0) {
    }
    return result > 0;
}

bool SoundDataOggDecoder::_takeSamples(std::span<int16_t>& room) {
    ogg_int32_t** channels;
    int const frames = vorbis_synthesis_pcmout(&_dsp, &channels);
    size_t const stride = _info.channels;
    // The room counts the samples of all channels: 1001 of them hold 500 stereo frames, and one
    // stays unused.
    size_t const fitting = std::min<size_t>(frames, room.size() / stride);
    for (size_t channel = 0; channel < stride; ++channel) {
        for (size_t frame = 0; frame < fitting; ++frame) {
            // A sample of 1 << 24 is 32768 after the shift, one more than fits, so the clamp makes
            // it 32767.
            room[frame * stride + channel] = static_cast<int16_t>(
                std::clamp<ogg_int32_t>(channels[channel][frame] >> extraSampleBits, INT16_MIN, INT16_MAX));
        }
    }
    room = room.subspan(fitting * stride);
    // Only the frames that were copied are marked as read; the synthesis offers the others again.
    vorbis_synthesis_read(&_dsp, static_cast<int>(fitting));

    _hasPendingSamples = fitting < static_cast<size_t>(frames);
    if (_hasPendingSamples) {
        OVS_LOG_FATAL("SoundDataOggDecoder") << "static buffer is full";
    }
    return !_hasPendingSamples;
}

} // namespace sound2
