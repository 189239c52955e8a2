#pragma once

#include "game/ap/Manager.h"
#include "game/cam/GameCamera.h"
#include "game/gm/FrameEvents.h"
#include "game/inp/Manager.h"
#include "tests/support/lua_host/LuaHost.h"
#include "tests/support/movies/MovieStage.h"

namespace support {

/// Writes the movie "orb": a green box of 100 by 50 pixels. Its sub-movies "in", "out", "once" and "loop"
/// have five frames of 0.1 s. Each shows a black mark of 10 by 10 pixels at x = 10 * frame, in rows 0 to 3 in
/// this order; "out" has a child that does the same in row 4. In frame 0 they show nothing.
void writeOrb(std::string const& dataFolder);

/// The action-point manager with all that it needs, and a clock and fingers that the test steers. The screen
/// is 1024 by 512 pixels, so touch radii count half. tests/support/arena/Arena.lua has the parameters and the
/// scripts' helpers.
class Arena {
public:
    using Finger = inp::TouchDevice::Action;

    static constexpr int width = 1024;
    static constexpr int height = 512;

    Arena();

    /// Runs Arena.lua, as the constructor does. For after a restart.
    void prepareScripts() const;

    /// Takes effect in the next step.
    void touch(Finger::Type type, uint32_t id, math::Vector2 const& pixel) const;
    /// One frame's update.
    void step(float dt = 0.125f, int count = 1) const;
    /// Draws the points and fires the render event, on a fresh, black screen.
    Picture draw() const;

    MovieStage stage{width, height};
    cstl::ScopedSingleton<gm::RenderEvent> renderEvent;
    crt::ComponentUse<inp::Manager> devices;
    LuaHost lua;
    cstl::ScopedSingleton<cam::GameCamera> camera;
    cstl::ScopedSingleton<ap::Manager> manager;
};

} // namespace support
