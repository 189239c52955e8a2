#pragma once

#include "cstl/SafeExclusiveBDList.h"
#include "sound2/Properties.h"
#include "sound2/core/Envelope.h"
#include "sound2/objects/SoundObject.h"

#include <optional>

namespace sound2 {

struct AudioNode;
struct SoundData;
class PlatformDevice;
class SoundGroups;

/// What a voice is started with.
struct SoundInstanceParams {
    char const* name = nullptr;
    bool voiceFlag = false; ///< for the device; OpenAL's has no use for it
    bool looping = false;
    bool infiniteLoop = false;
    uint16_t loopCount = 0;   ///< the passes of a finite loop
    WeakSoundObjectPtr owner; ///< if there is one, it is sent `endEventId` when the voice ends by itself
    uint16_t endEventId = 0xFFFF;
    uint16_t busIndex = 0xFFFF;
    AudioNode const* node = nullptr;
};

/// The half of a voice that no device changes: it turns timed requests into plain play, pause, finish, gain
/// and pitch.
///
/// The device owns its voices and reuses them. One that ends leaves its sound group and the device's list of
/// busy voices by itself, so nobody is left holding it. Updating thread only.
class SoundInstance : public cstl::SafeExclusiveBDList<SoundInstance, PlatformDevice>::Item,
                      public cstl::SafeExclusiveBDList<SoundInstance, SoundGroups>::Item {
public:
    enum class State { Ready, Paused, Playing, Stopping, Stopped };

    virtual ~SoundInstance() = default;

    State state() const { return _state; }
    SoundInstanceParams const& params() const { return _params; }

    // Requests take effect in their order at the next `advance`. A pause or a stop fades out first, a play or
    // a resume fades in at once, and muting only scales the gain.

    void requestPlay(Fade const& fade) { _request(_playEnvelope, true, fade); }
    void requestPause(Fade const& fade) { _request(_pauseEnvelope, false, fade); }
    void requestResume(Fade const& fade) { _request(_pauseEnvelope, true, fade); }
    void requestMute(Fade const& fade) { _request(_muteEnvelope, false, fade); }
    void requestUnmute(Fade const& fade) { _request(_muteEnvelope, true, fade); }

    /// Without a fade the voice has ended when this returns.
    void requestStop(Fade const& fade);

    /// Fades from the present value to `value` or, unless `absolute`, to the previous target plus `value`.
    void fadeProperty(Property property, float value, bool absolute, Fade const& fade);
    void setProperties(Properties const& values, bool absolute);

    /// The voice's frame. False when it has ended.
    bool advance(uint32_t now);

protected:
    /// Readies an idle voice for a sound.
    void start(SoundInstanceParams const& params, SoundData& header);

    /// Uses up a pass of the loop; false when there is none left.
    bool takeLoopPass();
    bool hasLoopPass() const { return _params.looping && (_params.infiniteLoop || _params.loopCount > 0); }
    void endLoop() { _params.looping = false; }

    /// Makes the voice idle, and tells the owner unless a stop request ended it.
    void release();

    SoundData& header() const { return *_header; }

    virtual void play() = 0;
    virtual void pause() = 0;

    /// Ends the sound at once, and calls `release`.
    virtual void stop() = 0;

    /// The device's work for a frame, after gain and pitch have been set. False when the voice has ended.
    virtual bool update() = 0;

    virtual void setVolume(float gain) = 0;
    virtual void setPitch(float ratio) = 0;
    virtual void setLowPass(float) {}
    virtual void setOutputBus(uint16_t) {}

private:
    friend SoundGroups;

    struct PropertyFade {
        float value = 0;
        float from = 0;
        float target = 0;
        uint32_t start = 0;
        Fade fade;
    };

    void _request(Envelope& envelope, bool on, Fade const& fade);
    void _applyEvent(Envelope::Event const& event);
    void _applyOutputs();

    State _state = State::Stopped;
    SoundInstanceParams _params;
    SoundData* _header = nullptr;

    Envelope _playEnvelope{false};
    Envelope _pauseEnvelope{true};
    Envelope _muteEnvelope{true};
    uint32_t _requestCounter = 0;
    std::array<PropertyFade, std::size(allProperties)> _properties;

    /// What the device was last told; nothing for a voice that has just started.
    std::optional<float> _appliedGain, _appliedPitch, _appliedLowPass;

    // Kept by SoundGroups.
    uint32_t _group = 0;
    uint32_t _pauseDepth = 0;
};

} // namespace sound2
