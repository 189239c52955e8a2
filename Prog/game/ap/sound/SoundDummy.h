#pragma once

#include "game/ap/sound/ISound.h"

namespace ap::sound {

/// Silence, with which every point starts.
class SoundDummy : public ISound {
public:
    ComponentCode getCode() const final { return AP_SOUND; }
    void pointActivate() override {}
    void pointDeactivate() override {}
    void pointThrow() override {}
    void pointHit() override {}
    void continueLoop() override {}
};

} // namespace ap::sound
