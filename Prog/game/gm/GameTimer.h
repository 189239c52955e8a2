#pragma once

#include "cstl/Singleton.h"

namespace gm_time {

/// The game's own time: it stands still while the game is idle or in the background, and survives a restart
/// of the scripts. UI thread only.
class Timer : public cstl::Singleton<Timer> {
public:
    /// In seconds.
    float getTime() const { return static_cast<float>(_time); }
    void update(float elapsed) { _time += elapsed; }

private:
    /// A float would lose a part of every frame after some hours.
    double _time = 0;
};

} // namespace gm_time
