#include "sound2/core/SoundInstance.h"

#include "math/Scalar.h"
#include "sound2/SoundEngine.h"

#include <algorithm>

namespace sound2 {
namespace {

constexpr float centsPerOctave = 1200;

/// Stores the value, and answers whether it is a new one.
bool changes(std::optional<float>& applied, float value) {
    return std::exchange(applied, value) != value;
}

} // namespace

void SoundInstance::start(SoundInstanceParams const& params, SoundData& header) {
    _state = State::Ready;
    _params = params;
    _header = &header;
    _properties = {};
    _appliedGain = _appliedPitch = _appliedLowPass = std::nullopt;
    _requestCounter = 0;
    for (Envelope* envelope : {&_playEnvelope, &_pauseEnvelope, &_muteEnvelope}) {
        envelope->reset();
    }
    takeLoopPass();
    setOutputBus(params.busIndex);
}

bool SoundInstance::takeLoopPass() {
    if (!hasLoopPass()) {
        return false;
    }
    _params.loopCount -= !_params.infiniteLoop;
    return true;
}

void SoundInstance::release() {
    bool const endedByItself = std::exchange(_state, State::Stopped) != State::Stopping;
    cstl::SafeExclusiveBDList<SoundInstance, PlatformDevice>::Item::unlink();
    cstl::SafeExclusiveBDList<SoundInstance, SoundGroups>::Item::unlink();
    if (SoundObjectPtr const owner = _params.owner.lock(); owner && endedByItself) {
        owner->postEventById(_params.endEventId);
    }
    _header = nullptr;
    _params = {};
}

void SoundInstance::_request(Envelope& envelope, bool on, Fade const& fade) {
    envelope.request(++_requestCounter, on, SoundEngine::currentFrameTime(), fade);
}

void SoundInstance::requestStop(Fade const& fade) {
    if (fade.durationMs > 0) {
        _request(_playEnvelope, false, fade);
    } else if (_state != State::Stopped) {
        // Not through the envelope, which may be too full to take it: callers count on the voice being free.
        _state = State::Stopping;
        stop();
    }
}

void SoundInstance::fadeProperty(Property property, float value, bool absolute, Fade const& fade) {
    PropertyFade& state = _properties[property];
    if (property == LowPass && value == state.value) {
        return;
    }
    state = {state.value, state.value, absolute ? value : state.target + value,
             SoundEngine::currentFrameTime(), fade};
}

void SoundInstance::setProperties(Properties const& values, bool absolute) {
    for (Property property : allProperties) {
        fadeProperty(property, values[property], absolute, {});
    }
}

bool SoundInstance::advance(uint32_t now) {
    if (_state == State::Stopped) {
        return false;
    }
    for (PropertyFade& property : _properties) {
        float const progress = evaluateFade(property.fade, now - property.start);
        property.value =
            progress == 1 ? property.target : math::lerp(property.from, property.target, progress);
    }

    Envelope::Events events;
    for (Envelope* envelope : {&_playEnvelope, &_muteEnvelope, &_pauseEnvelope}) {
        envelope->evaluate(now, events);
    }
    std::ranges::sort(events, {},
                      [](auto const& event) { return std::pair(event.sequence, event.isSettled); });
    for (Envelope::Event const& event : events) {
        _applyEvent(event);
    }

    if (_state == State::Playing) {
        _applyOutputs();
    }
    return _state != State::Stopped && update();
}

void SoundInstance::_applyEvent(Envelope::Event const& event) {
    bool const hasFadedOut = !event.isOn && event.isSettled;
    bool const beginsToFadeIn = event.isOn && !event.isSettled;
    if (event.envelope == &_playEnvelope) {
        if (hasFadedOut && (_state == State::Playing || _state == State::Paused)) {
            requestStop({});
        } else if (beginsToFadeIn && _state == State::Ready) {
            _state = State::Playing;
            play();
            _muteEnvelope.reset(event.sequence);
            _pauseEnvelope.reset(event.sequence);
        }
    } else if (event.envelope == &_pauseEnvelope) {
        if (hasFadedOut && _state == State::Playing) {
            _state = State::Paused;
            pause();
        } else if (beginsToFadeIn && _state == State::Paused) {
            _state = State::Playing;
            play();
        }
    }
}

void SoundInstance::_applyOutputs() {
    float const envelopes = _playEnvelope.value() * _muteEnvelope.value() * _pauseEnvelope.value();
    if (changes(_appliedGain, gainOfDecibels(_properties[Volume].value) * envelopes)) {
        setVolume(*_appliedGain);
    }
    if (changes(_appliedPitch, std::exp2(_properties[Pitch].value / centsPerOctave))) {
        setPitch(*_appliedPitch);
    }
    if (changes(_appliedLowPass, _properties[LowPass].value)) {
        setLowPass(*_appliedLowPass);
    }
}

} // namespace sound2
