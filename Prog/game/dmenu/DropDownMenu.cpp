/*
 * Keeps `_options` in step with the items of the menu, and registers itself as a handler of each
 * option, so that activating one leads to `select`.
 */
#include "game/dmenu/DropDownMenu.h"

#include <algorithm>

namespace dmenu {

DropDownMenu::DropDownMenu(font3::BaseFont* font) : DebugSubMenu(Axis::Column, "", font) {
    clear();
}

TextDebugMenuItem* DropDownMenu::addOption(TextDebugMenuItem* item) {
    // The base's version, because the override here refuses every item.
    DebugMenu::addItem(item);
    _options.push_back(item);
    item->addHandler(this);
    return item;
}

void DropDownMenu::removeItem(DebugMenuItem* item) {
    std::erase(_options, item);
    DebugMenu::removeItem(item);
}

void DropDownMenu::clear() {
    DebugMenu::clear();
    _options.clear();
    setCurrentText("<none>");
}

void DropDownMenu::select(DebugMenuItem const* option) {
    if (std::ranges::find(_options, option) != _options.end()) {
        setCurrentText(option->getText());
        close();
    }
}

bool DropDownMenu::handleInput(MenuInput const& input) {
    // The list is asked first, since closing it sooner would lose a press on an option.
    if (DebugSubMenu::handleInput(input)) {
        return true;
    }
    if (input.isPressed) {
        close();
    }
    return false;
}

void DropDownMenu::setParent(DebugMenu* menu) {
    // Passes over the version in `DebugSubMenu`, which would replace the "V" beside the label.
    DebugMenuItem::setParent(menu);
    menu->addSubMenu(this);
}

} // namespace dmenu
