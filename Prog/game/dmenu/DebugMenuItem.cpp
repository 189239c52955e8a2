/*
 * Works out the cell that an item fills in its menu, and uses it both to test presses and to paint
 * the separator.
 */
#include "game/dmenu/DebugMenuItem.h"

#include "game/dmenu/DebugMenu.h"
#include "game/dmenu/Painting.h"

namespace dmenu {

math::Vector2 DebugMenuItem::getCellSize(SizeMode mode) const {
    math::Vector2 size = getSize(mode);
    if (_parent) {
        Axis const across = crossOf(_parent->getAxis());
        // Across the menu's axis the item takes the menu's extent: a separator of 5 by 5 in a
        // column 100 wide fills 100 by 5.
        along(size, across) = along(_parent->getSize(), across);
    }
    return size;
}

bool DebugMenuItemInput::handleInput(MenuInput const& input) {
    bool const isChosen = (isFocused() && input.confirm) || isPressed(input);
    // An item that is already open leaves the input unused.
    if (!isChosen || isOpen()) {
        return false;
    }
    activate();
    return true;
}

bool DebugMenuItemInput::isPressed(MenuInput const& input, float from, float to) const {
    if (!input.isPressed) {
        return false;
    }
    math::Vector2 const cell = getCellSize(SizeMode::Layout);
    // The edges don't count, so a point on the border of two cells hits neither.
    return input.pointer.x > from * cell.x && input.pointer.x < to * cell.x && input.pointer.y > 0 &&
           input.pointer.y < cell.y;
}

void DebugMenuSeparator::draw(math::Vector2 position) const {
    fillRect(position, getCellSize(SizeMode::Layout), frameColor);
}

} // namespace dmenu
