#pragma once

#include "cstl/SafeExclusiveBDList.h"

#include <cstdint>
#include <optional>

namespace sound2 {

struct AudioNode;
struct SoundData;
class PlatformDevice;

/// How a voice has ended: its sound was over, its sound couldn't be played, or somebody stopped it.
enum class VoiceEnd { Finished, Failed, Stopped };

/// Whoever a voice plays for.
class VoiceOwner {
public:
    /// The voice is no longer the owner's.
    virtual void onVoiceEnded(VoiceEnd end) = 0;

protected:
    ~VoiceOwner() = default;
};

/// What a voice is started with.
struct SoundInstanceParams {
    char const* name = nullptr;
    bool voiceFlag = false; ///< for the device; OpenAL's has no use for it
    bool looping = false;
    bool infiniteLoop = false;
    uint16_t loopCount = 0; ///< the passes of a finite loop
    uint16_t busIndex = 0xFFFF;
    AudioNode const* node = nullptr;
    VoiceOwner* owner = nullptr;
};

/// The half of a voice that no device changes. It plays one sound, and does as it is told at once.
///
/// The device owns its voices and reuses them. One that ends tells its owner and leaves the device's list of
/// busy voices, so nobody is left holding it. Updating thread only.
class SoundInstance : public cstl::SafeExclusiveBDList<SoundInstance, PlatformDevice>::Item {
public:
    enum class State { Ready, Paused, Playing, Stopped };

    virtual ~SoundInstance() = default;

    State state() const { return _state; }
    SoundInstanceParams const& params() const { return _params; }

    void setOutputs(float gain, float pitchRatio, float lowPass);

    /// Plays or pauses. A new voice waits for this.
    void setPlaying(bool isPlaying);

    /// Ends the sound at once.
    void stop() { end(VoiceEnd::Stopped); }

    /// The device's work for a frame, with which the sound may end.
    virtual void update() = 0;

protected:
    /// Readies an idle voice for a sound.
    void start(SoundInstanceParams const& params, SoundData& header);

    /// Uses up a pass of the loop; false when there is none left.
    bool takeLoopPass();
    bool hasLoopPass() const { return _params.looping && (_params.infiniteLoop || _params.loopCount > 0); }

    /// Makes the voice idle.
    void end(VoiceEnd end);

    SoundData& header() const { return *_header; }

    virtual void play() = 0;
    virtual void pause() = 0;

    /// Lets go of the sound and of all that was needed to play it.
    virtual void release() = 0;

    virtual void setVolume(float gain) = 0;
    virtual void setPitch(float ratio) = 0;
    virtual void setLowPass(float) {}
    virtual void setOutputBus(uint16_t) {}

private:
    State _state = State::Stopped;
    SoundInstanceParams _params;
    SoundData* _header = nullptr;

    /// What the device was last told; nothing for a voice that has just started.
    std::optional<float> _appliedGain, _appliedPitch, _appliedLowPass;
};

} // namespace sound2
