#pragma once

#include "game/dmenu/DebugMenu.h"
#include "game/dmenu/DebugMenuKeyboard.h"
#include "game/dmenu/Mouse.h"
#include "gprj/SceneHandlers.h"

namespace dmenu {

/// A menu that fetches its own input in every frame once it has been opened. The game's frame calls no scene
/// handlers, so there its owner calls `drawAtOrigin`, and flushes the HUD renderer after it.
class DebugMenuRoot final : public DebugMenu, private gmp::HDL_TIMER, private gprj::HDL_RENDER_SCN {
public:
    /// The last two are those of `DebugMenuKeyboard`.
    DebugMenuRoot(Axis axis, math::Vector2 origin, float keyInterval = 0.3f, float keyDelay = 0.2f)
        : DebugMenu(axis), _keyboard(keyInterval, keyDelay), _origin(origin) {}

    void update(float elapsed) {
        _keyboard.poll(elapsed);
        handleInput(_keyboard.getInput(_mouse).relativeTo(_origin));
    }

    void drawAtOrigin() const { draw(_origin); }

private:
    void OnTimer(float elapsed) override { update(elapsed); }
    void OnRender() override { drawAtOrigin(); }

    AutoMouse _mouse;
    DebugMenuKeyboard _keyboard;
    math::Vector2 const _origin;
};

} // namespace dmenu
