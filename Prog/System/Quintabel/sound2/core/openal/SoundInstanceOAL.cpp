#include "sound2/core/openal/SoundInstanceOAL.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/SoundEngine.h"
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

} // namespace

void SoundInstanceOAL::init(SoundInstanceParams const& params, SoundData& header, ALuint source) {
    start(params, header);
    _acquireVoiceResources(source);
    _beginPass();
}

void SoundInstanceOAL::_acquireVoiceResources(ALuint source) {
    _source = source;
    alGenBuffers(bufferCount, _buffers);
    checkALError();
    std::ranges::copy(_buffers, std::back_inserter(_freeBuffers));
}

void SoundInstanceOAL::_releaseVoiceResources() {
    alSourcei(_source, AL_BUFFER, 0);
    alSourceRewind(_source);
    alDeleteBuffers(bufferCount, _buffers);
    checkALError();
    _freeBuffers.clear();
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

void SoundInstanceOAL::stop() {
    alSourceStop(_source);
    checkALError();
    _streamCursor.close();
    _decoder.endStream();
    release();
    _releaseVoiceResources();
}

bool SoundInstanceOAL::update() {
    _unqueueProcessedBuffers();
    _fillBuffers();

    bool const hasQueuedBuffers = !_freeBuffers.full();
    if (!hasQueuedBuffers && _isPassOver() && !hasLoopPass() && !_isResting()) {
        stop();
        return false;
    }
    // A stopped source has just played its last buffer, and would play it again.
    ALint const sourceState = _querySource(AL_SOURCE_STATE);
    if (hasQueuedBuffers && state() == State::Playing &&
        (sourceState == AL_INITIAL || sourceState == AL_PAUSED)) {
        alSourcePlay(_source);
        checkALError();
    }
    return true;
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
    _giveUpTime.reset();
    if (_isOgg()) {
        _decoder.beginStream();
        _leadingBytes = header().leadingBytes();
    }
}

bool SoundInstanceOAL::_isPassOver() const {
    return !_streamCursor.isOpen() && _leadingBytes.empty() && !_decoder.hasPendingSamples();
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
        _unqueueProcessedBuffers();
        alSourceRewind(_source);
    }
    alSourceQueueBuffers(_source, static_cast<ALsizei>(filled.size()), filled.begin());
    checkALError();
}

bool SoundInstanceOAL::_fill(ALuint buffer) {
    if (_isPassOver() && takeLoopPass()) {
        _beginPass();
    }
    while (!_isPassOver()) {
        std::span<int16_t const> decoded;
        if (!_leadingBytes.empty() || _decoder.hasPendingSamples()) {
            decoded = _decoder.decode(std::exchange(_leadingBytes, {}));
        } else if (StreamerChunk const chunk = _streamCursor.nextChunk(); !chunk) {
            if (_streamCursor.isStuck()) {
                OVS_LOG_ERROR(openAlChannel) << "The rest of the sound can't be read: " << params().name;
                _giveUp();
            } else {
                OVS_LOG_ERROR(openAlChannel) << "Streamer was too slow to get all needed data";
            }
            return false;
        } else if (_isOgg()) {
            decoded = _decoder.decode(chunk.bytes());
        } else {
            return _upload(buffer, chunk.bytes());
        }
        if (!decoded.empty() || _decoder.hasFailed()) {
            return _upload(buffer, std::as_bytes(decoded));
        }
    }
    return false;
}

bool SoundInstanceOAL::_upload(ALuint buffer, std::span<std::byte const> samples) {
    if (!_decoder.hasFailed()) {
        alBufferData(buffer, formatOf(header()), samples.data(), static_cast<ALsizei>(samples.size()),
                     static_cast<ALsizei>(header().sampleRate));
        if (checkALError()) {
            return true;
        }
    }
    _giveUp();
    return false;
}

void SoundInstanceOAL::_giveUp() {
    _giveUpTime = SoundEngine::currentFrameTime();
    endLoop();
    _streamCursor.close();
    _decoder.endStream();
}

bool SoundInstanceOAL::_isResting() const {
    constexpr uint32_t restMs = 1000;
    return _giveUpTime && SoundEngine::currentFrameTime() - *_giveUpTime < restMs;
}

} // namespace sound2
