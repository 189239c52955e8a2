/*
 * Turns a path into a menu and a label, then has that menu make the item. All the adding methods
 * go through `_resolve`, which walks down from the builder's menu and makes the submenus it
 * doesn't find.
 */
#include "game/dmenu/DebugMenuBuilder.h"

#include "game/dmenu/DebugSubMenu.h"
#include "game/dmenu/HotkeyDebugMenuCommand.h"

namespace dmenu {

DebugMenuCommand* DebugMenuBuilder::addCommand(char const* path, char const* command) const {
    auto const [menu, label] = _resolve(path);
    return menu->add<DebugMenuCommand>(label.c_str(), nullptr, command, _handler);
}

DebugMenuCommand* DebugMenuBuilder::addHotkeyCommand(char const* path, char const* valueText,
                                                     char const* command, int key, int modifierKey) const {
    auto const [menu, label] = _resolve(path);
    return menu->add<HotkeyDebugMenuCommand>(label.c_str(), valueText, command, key, modifierKey, _handler);
}

GraphicalDebugMenuCommand* DebugMenuBuilder::addGraphicalCommand(MenuPicture const& picture, char const* path,
                                                                 char const* command) const {
    auto const [menu, label] = _resolve(path);
    return menu->add<GraphicalDebugMenuCommand>(picture, label.c_str(), nullptr, command, _handler);
}

DebugMenuSeparator* DebugMenuBuilder::addSeparator(char const* path) const {
    // The label is dropped, so "Movie|" puts the separator into the submenu Movie, but "Movie"
    // puts it into the builder's own menu.
    return _resolve(path).menu->add<DebugMenuSeparator>();
}

DebugMenuBuilder::Place DebugMenuBuilder::_resolve(std::string_view path) const {
    DebugMenu* menu = _menu;
    while (true) {
        while (path.starts_with(_separator)) {
            path.remove_prefix(1);
        }
        size_t const end = path.find(_separator);
        std::string_view const segment = path.substr(0, end);
        // A segment is not null-terminated, and `findSubMenu` compares C strings.
        MenuText const name(cstl::StringView<char>(segment.data(), segment.size()));
        if (end == path.npos) {
            return {menu, name};
        }
        DebugMenu* subMenu = menu->findSubMenu(name.c_str());
        if (!subMenu) {
            subMenu = menu->add<DebugSubMenu>(Axis::Column, name.c_str());
        }
        // The menu has refused the submenu. The caller's own `add` then goes to this same menu,
        // which decides whether the result is null.
        if (!subMenu) {
            return {menu, name};
        }
        menu = subMenu;
        path.remove_prefix(end + _separator.size());
    }
}

} // namespace dmenu
