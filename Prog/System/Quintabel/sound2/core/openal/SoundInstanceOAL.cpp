/*
 * Plays a sound through a fixed set of buffers that go round between the free list and the
 * source's queue. Each update takes back the played ones, fills them from the stream, by way of
 * the decoder for Ogg, queues them again and starts the source if need be. One buffer may hold the
 * end of a loop pass and the beginning of the next, so there is no gap between them. The voice
 * ends itself only when nothing is left to read and all buffers are back, so the last samples are
 * heard.
 */
#include "sound2/core/openal/SoundInstanceOAL.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/core/openal/CheckALError.h"
#include "sound2/core/openal/OpenALDevice.h"
#include "sound2/data/SoundData.h"

namespace sound2 {
namespace {

/// -1, which OpenAL refuses, for what it can't play.
ALenum formatOf(SoundData const& sound) {
    auto const channels = static_cast<uint8_t>(sound.channels);
    if (channels != 1 && channels != 2) {
        return -1;
    }
    switch (sound.playedBits()) {
    case 8:
        return channels == 1 ? AL_FORMAT_MONO8 : AL_FORMAT_STEREO8;
    case 16:
        return channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16;
    default:
        return -1;
    }
}

/// A buffer gets at least this much, so that short pieces, such as the end of a loop, last until the next
/// frame.
constexpr size_t minBufferBytes = streamChunkSize;

/// What is put into a buffer. All voices use it in turn.
alignas(int16_t) std::byte samples[500000];

} // namespace

void SoundInstanceOAL::init(SoundInstanceParams const& params, SoundData& header, ALuint source) {
    start(params, header);
    _source = source;
    alGenBuffers(bufferCount, _buffers);
    checkALError();
    std::ranges::copy(_buffers, std::back_inserter(_freeBuffers));
    _hasFailed = false;
    _beginPass();
}

void SoundInstanceOAL::release() {
    _streamCursor.close();
    _decoder.endStream();
    alSourceStop(_source);
    // This takes the whole queue off the source. OpenAL refuses to delete a buffer that is still
    // queued.
    alSourcei(_source, AL_BUFFER, 0);
    alSourceRewind(_source);
    alDeleteBuffers(bufferCount, _buffers);
    checkALError();
    _freeBuffers.clear();
    // This comes last, because the device may give the voice to another sound from here on.
    _device.releaseInstance(*this, std::exchange(_source, invalidSource));
}

void SoundInstanceOAL::pause() {
    alSourcePause(_source);
    checkALError();
}

void SoundInstanceOAL::setVolume(float gain) {
    alSourcef(_source, AL_GAIN, gain);
    checkALError();
}

void SoundInstanceOAL::setPitch(float ratio) {
    alSourcef(_source, AL_PITCH, ratio);
    checkALError();
}

void SoundInstanceOAL::update() {
    _stream();
    // A sound that has failed also waits for its buffers, and plays what was queued before.
    bool const isOver = _hasFailed || (_isPassOver() && !hasLoopPass());
    if (isOver && _freeBuffers.full()) {
        end(_hasFailed ? VoiceEnd::Failed : VoiceEnd::Finished);
    }
}

bool SoundInstanceOAL::_isOgg() const {
    return header().compression == SoundData::OggVorbis;
}

ALint SoundInstanceOAL::_querySource(ALenum what) const {
    ALint value = 0;
    alGetSourcei(_source, what, &value);
    checkALError();
    return value;
}

void SoundInstanceOAL::_beginPass() {
    _streamCursor.open(header());
    _leadingBytes = {};
    if (_isOgg()) {
        _decoder.beginStream();
        _leadingBytes = header().leadingBytes();
    }
}

bool SoundInstanceOAL::_isPassOver() const {
    // The cursor may be done while the decoder still holds samples that found no room, so all
    // three are asked.
    return !_streamCursor.isOpen() && _leadingBytes.empty() && !_decoder.hasPendingSamples();
}

void SoundInstanceOAL::_stream() {
    _unqueueProcessedBuffers();
    _fillBuffers();

    // A stopped source has just played its last buffer, and would play it again.
    ALint const sourceState = _querySource(AL_SOURCE_STATE);
    // AL_INITIAL covers a new source and one rewound after a lag, AL_PAUSED one that goes on after
    // a pause.
    if (!_freeBuffers.full() && state() == State::Playing &&
        (sourceState == AL_INITIAL || sourceState == AL_PAUSED)) {
        alSourcePlay(_source);
        checkALError();
    }
}

void SoundInstanceOAL::_unqueueProcessedBuffers() {
    for (ALint count = _querySource(AL_BUFFERS_PROCESSED); count > 0; --count) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(_source, 1, &buffer);
        if (checkALError()) {
            _freeBuffers.push_back(buffer);
        }
    }
}

void SoundInstanceOAL::_fillBuffers() {
    Buffers filled;
    // A buffer leaves the free list only when it has been filled; otherwise it stays there for the
    // next frame.
    while (!_freeBuffers.empty() && _fill(_freeBuffers.back())) {
        filled.push_back(_freeBuffers.back());
        _freeBuffers.pop_back();
    }
    if (filled.empty()) {
        return;
    }
    // A source that has run dry counts whatever it is given as played, until it is rewound. That may have
    // happened while we were decoding.
    if (_querySource(AL_SOURCE_STATE) == AL_STOPPED) {
        OVS_LOG_WARNING(openAlChannel) << "Small sound lag appeared: " << params().name;
        // The old buffers must come off first, or the rewound source would play them again ahead
        // of the new ones.
        _unqueueProcessedBuffers();
        alSourceRewind(_source);
    }
    alSourceQueueBuffers(_source, static_cast<ALsizei>(filled.size()), filled.begin());
    checkALError();
}

bool SoundInstanceOAL::_fill(ALuint buffer) {
    size_t size = 0;
    // Stops a loop whose passes give nothing. For an infinite loop without samples, the first pass
    // starts at size 0; the size is still 0 after it, so the filling ends instead of going round
    // forever.
    std::optional<size_t> sizeBeforePass;
    while (size < minBufferBytes && !_hasFailed) {
        if (!_isPassOver()) {
            if (!_readPiece(size)) {
                break;
            }
        } else if (sizeBeforePass != size && takeLoopPass()) {
            sizeBeforePass = size;
            _beginPass();
        } else {
            break;
        }
    }
    // A piece that was read before a failure or a delay is still played, however short.
    if (size == 0) {
        return false;
    }
    alBufferData(buffer, formatOf(header()), samples, static_cast<ALsizei>(size),
                 static_cast<ALsizei>(header().sampleRate));
    if (!checkALError()) {
        _fail();
        return false;
    }
    return true;
}

bool SoundInstanceOAL::_readPiece(size_t& size) {
    // The leading bytes are emptied as they are taken, so they are decoded once in a pass. Pending
    // samples need no bytes, and the decoder then gets an empty span.
    if (!_leadingBytes.empty() || _decoder.hasPendingSamples()) {
        _decode(std::exchange(_leadingBytes, {}), size);
        return true;
    }
    StreamerChunk const chunk = _streamCursor.nextChunk();
    if (!chunk) {
        // A stuck cursor ends the sound. A chunk that is merely late ends the filling for this
        // frame, and the next update asks again.
        if (_streamCursor.isStuck()) {
            OVS_LOG_ERROR(openAlChannel) << "The rest of the sound can't be read: " << params().name;
            _fail();
        } else {
            OVS_LOG_ERROR(openAlChannel) << "Streamer was too slow to get all needed data";
        }
        return false;
    }
    if (_isOgg()) {
        _decode(chunk.bytes(), size);
    } else {
        std::ranges::copy(chunk.bytes(), samples + size);
        size += chunk.bytes().size();
    }
    return true;
}

void SoundInstanceOAL::_decode(std::span<std::byte const> bytes, size_t& size) {
    // With 16384 bytes already there, the decoder gets room for (500000 - 16384) / 2 = 241808
    // samples.
    std::span const room(reinterpret_cast<int16_t*>(samples + size),
                         (sizeof(samples) - size) / sizeof(int16_t));
    size += _decoder.decode(bytes, room) * sizeof(int16_t);
    if (_decoder.hasFailed()) {
        _fail();
    }
}

// Only marks the failure and closes the input, since the filling that calls this is still using
// the voice. update() ends it later.
void SoundInstanceOAL::_fail() {
    _hasFailed = true;
    _streamCursor.close();
    _decoder.endStream();
}

} // namespace sound2
