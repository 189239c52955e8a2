/*
 * Joins a label with the menu that it opens. The label is drawn first and gets the input first;
 * the menu follows only while it is open, shifted by `_menuOffset`.
 */
#include "game/dmenu/DebugSubMenu.h"

namespace dmenu {

void DebugSubMenu::drawWithItem(math::Vector2 position) const {
    TextDebugMenuItem::draw(position);
    if (isOpen()) {
        math::Vector2 const offset = _menuOffset();
        DebugMenu::draw({position.x + offset.x, position.y + offset.y});
    }
}

bool DebugSubMenu::handleInput(MenuInput const& input) {
    return TextDebugMenuItem::handleInput(input) ||
           (isOpen() && DebugMenu::handleInput(input.relativeTo(_menuOffset())));
}

void DebugSubMenu::setParent(DebugMenu* menu) {
    TextDebugMenuItem::setParent(menu);
    setText(getText(), menu->getAxis() == Axis::Column ? ">" : nullptr);
    menu->addSubMenu(this);
}

// A label cell of 120 by 20 gives {120, 0} in a column, and {0, 20} in a bar or without a parent.
math::Vector2 DebugSubMenu::_menuOffset() const {
    Axis const direction = getParent() ? crossOf(getParent()->getAxis()) : Axis::Column;
    math::Vector2 offset = {0, 0};
    along(offset, direction) = along(getCellSize(SizeMode::Layout), direction);
    return offset;
}

} // namespace dmenu
