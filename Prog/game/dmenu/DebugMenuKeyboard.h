#pragma once

#include "game/dmenu/MenuInput.h"
#include "game/inp/EventGroup.h"

namespace dmenu {

class Mouse;

/// The codes that menus listen for, on any device that calls itself a keyboard.
enum KeyCode : int {
    KeyNextMenu = 31,
    KeyConfirm = 57,
    /// Held, it turns `KeyNextMenu` round.
    KeyReverse = 58,
    KeyLeft = 84,
    KeyRight = 85,
    KeyUp = 86,
    KeyDown = 87,
};

/// Reads the direction keys and the confirm key. A key that is held fires again after `delay` plus `interval`
/// seconds, and then after each `interval`.
class DebugMenuKeyboard {
public:
    DebugMenuKeyboard(float interval, float delay);

    /// Once a frame.
    void poll(float elapsed);
    /// The keys that fired in the last poll, with the position and the first button of the mouse.
    MenuInput getInput(Mouse const& mouse) const;

private:
    inp::EVENT_GROUP _events;
    inp::EVENT* _left;
    inp::EVENT* _right;
    inp::EVENT* _up;
    inp::EVENT* _down;
    inp::EVENT* _confirm;
};

} // namespace dmenu
