#pragma once

#include "math/Vector.h"

namespace dmenu {

/// What the user does in one frame.
struct MenuInput {
    /// The same input, as seen by something whose top left corner is at `corner`.
    MenuInput relativeTo(math::Vector2 corner) const {
        MenuInput moved = *this;
        moved.pointer = {pointer.x - corner.x, pointer.y - corner.y};
        return moved;
    }

    /// In pixels from the receiver's top left corner.
    math::Vector2 pointer = {-1, -1};
    bool isPressed = false;

    bool left = false;
    bool right = false;
    bool up = false;
    bool down = false;
    bool confirm = false;
};

} // namespace dmenu
