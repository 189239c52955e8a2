#pragma once

#include "cstl/Event.h"
#include "cstl/Singleton.h"

// The events through which the frame reaches objects that it doesn't know. Start-up steps own them, so each
// may be absent before and after the game runs. UI thread only.

namespace cam {
class Camera;
}

namespace gm {

/// Fired with the game camera once the scene, the movies and the debug drawing are drawn.
class RenderEvent : public cstl::Event1<cam::Camera*>, public cstl::Singleton<RenderEvent> {};

} // namespace gm

namespace vfx {

/// Fired with the frame's seconds, unless the game is idle.
class TimerEvent : public cstl::Event1<float>, public cstl::Singleton<TimerEvent> {};

/// Fired once, with 0, when the game ends, before the scripts' `shutdown`.
class TermEvent : public cstl::Event1<int>, public cstl::Singleton<TermEvent> {};

} // namespace vfx
