/*
 * Keeps one Play going from sound to sound. begin starts the first, onVoiceEnded clears the voice
 * and sets the gap, and advance starts the next once the gap has run out. When advance returns
 * false the owner must destroy the playback, which stops any voice left.
 */
#include "sound2/objects/Playback.h"

#include "sound2/SoundEngine.h"

namespace sound2 {
namespace {

constexpr float centsPerOctave = 1200;

/// How long a continuous container rests after a sound that couldn't be played.
constexpr uint32_t restMs = 1000;

} // namespace

Playback::~Playback() {
    if (_voice) {
        _voice->stop();
    }
}

bool Playback::begin(uint32_t now) {
    PlayResult const result = _playSound(now);
    // A continuous container whose first sound fails stays alive and tries again after restMs.
    return _voice || (_isContinuous && result != PlayResult::Refused);
}

PlayResult Playback::_playSound(uint32_t now) {
    PlayRequest request{*this};
    PlayResult const result = _node.play(request);
    _voice = request.voice;
    _offsets = request.offsets;
    _isContinuous = request.isContinuous && SoundEngine::initialized();
    _gapMs = restMs;
    _lastTime = now;
    // Only this envelope starts anew with each sound; mute and pause carry over.
    _started = Envelope(false);
    _started.request(true, now, _play.drawFade());
    return result;
}

void Playback::onVoiceEnded(VoiceEnd end) {
    _voice = nullptr;
    _isContinuous = _isContinuous && end != VoiceEnd::Stopped;
    _gapMs = end == VoiceEnd::Failed ? restMs : _play.drawDelay();
    _lastTime = SoundEngine::currentFrameTime();
}

void Playback::stop(uint32_t now, Fade const& fade) {
    _isContinuous = false;
    _started.request(false, now, fade);
    // With a fade the voice plays on until the envelope is off and advance returns false.
    if (_voice && fade.durationMs == 0) {
        _voice->stop();
    }
}

void Playback::resume(uint32_t pauseDepth, uint32_t now, Fade const& fade) {
    // Lowering the depth matters for later pauses: a playback begun at 2 and resumed to 0 must
    // then wait for 0, not 2.
    _pauseDepth = std::min(_pauseDepth, pauseDepth);
    if (_pauseDepth == pauseDepth && !_resumed.isOn()) {
        _resumed.request(true, now, fade);
    }
}

bool Playback::advance(uint32_t now, Properties const& values) {
    if (!_voice && _isContinuous && _isGapOver(now)) {
        _playSound(now);
    }
    float const gain = _started.evaluate(now) * _unmuted.evaluate(now) * _resumed.evaluate(now);
    if (!_voice || _started.isOff()) {
        return _isContinuous;
    }
    Properties const sum = values + _offsets;
    _voice->setOutputs(gainOfDecibels(sum[Volume]) * gain, std::exp2(sum[Pitch] / centsPerOctave),
                       sum[LowPass]);
    _voice->setPlaying(!_resumed.isOff());
    return true;
}

bool Playback::_isGapOver(uint32_t now) {
    // Time is taken even while paused, so a pause doesn't shorten the gap.
    uint32_t const elapsed = now - std::exchange(_lastTime, now);
    if (_resumed.isOn()) {
        _gapMs -= std::min(_gapMs, elapsed);
    }
    return _resumed.isOn() && _gapMs == 0;
}

} // namespace sound2
