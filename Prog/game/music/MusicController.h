#pragma once

#include "cstl/Singleton.h"
#include "sound2/objects/SoundObject.h"

namespace gm {

/// The game's handle on the sound engine: one sound object to fire events on, and the game parameters. The
/// singleton is the main controller; scripts may make more. UI thread only.
///
/// While the engine has no sound, every operation does nothing. A controller made before the engine has
/// started never gets a sound object. A null name is ignored.
class MusicController : public cstl::Singleton<MusicController> {
public:
    /// The main controller, or null.
    static MusicController* get() { return instance(); }

    void fireEvent(char const* name);
    void setParameter(char const* name, float value);

    void setGlobalParameter(char const* name, float value);

    /// 0, with an error in the log, for an unknown name.
    float getGlobalParameter(char const* name) const;

    /// This platform's streamer has no such limit.
    static void setMaxFrameToRead(int) {}

private:
    sound2::SoundObjectPtr _sound = sound2::SoundObject::create(math::vZero, math::vZero);
};

} // namespace gm
