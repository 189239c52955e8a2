#pragma once

#include "sound2/Properties.h"
#include "sound2/core/Envelope.h"
#include "sound2/data/AudioNode.h"
#include "sound2/data/SoundEvent.h"

namespace sound2 {

/// What one Play has started: a sound or, for a continuous container, one after the other.
///
/// It keeps all that is asked of it, so that this holds from one sound to the next, and the voice of the
/// moment is only told the outcome. One that is to stop or pause starts no further sound. Updating thread
/// only.
class Playback final : public cstl::SafeExclusiveBDList<Playback>::Item, VoiceOwner {
public:
    /// `pauseDepth` is the node's at this time.
    Playback(AudioNode& node, Action const& play, uint32_t pauseDepth)
        : _node(node), _play(play), _pauseDepth(pauseDepth) {}

    /// Silences it at once.
    ~Playback();

    /// False when it has come to nothing.
    bool begin(uint32_t now);

    /// Without a fade the voice is free when this returns.
    void stop(uint32_t now, Fade const& fade);
    void setMuted(bool isMuted, uint32_t now, Fade const& fade) { _unmuted.request(!isMuted, now, fade); }

    void pause(uint32_t now, Fade const& fade) { _resumed.request(false, now, fade); }
    /// It goes on once the node is paused no more deeply than at its start.
    void resume(uint32_t pauseDepth, uint32_t now, Fade const& fade);

    /// Its frame, in which `values` are the node's. False when it is over.
    bool advance(uint32_t now, Properties const& values);

private:
    PlayResult _playSound(uint32_t now);
    bool _isGapOver(uint32_t now);
    void onVoiceEnded(VoiceEnd end) override;

    AudioNode& _node;
    Action const& _play;

    SoundInstance* _voice = nullptr;
    Properties _offsets{}; ///< what the sound adds to the node's values
    bool _isContinuous = false;

    /// What is left of the silence before the next sound, as of the last frame.
    uint32_t _gapMs = 0;
    uint32_t _lastTime = 0;

    Envelope _started{false};
    Envelope _unmuted{true};
    Envelope _resumed{true};
    uint32_t _pauseDepth;
};

} // namespace sound2
