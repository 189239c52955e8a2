#pragma once

#include "game/dmenu/DebugMenu.h"
#include "game/dmenu/GraphicalDebugMenuItem.h"

#include <string_view>

namespace dmenu {

/// Adds items to a menu by paths such as "Movie|Frames|Next". The last segment is the item's label, and the
/// others name submenus, which are made when they are first needed. The menus own the items.
class DebugMenuBuilder {
public:
    /// The commands go to `handler`. The separator is not copied; without one it is "|".
    DebugMenuBuilder(DebugMenu* menu, DebugMenuHandler* handler, char const* separator = nullptr)
        : _menu(menu), _handler(handler), _separator(separator && *separator ? separator : "|") {}

    /// All give null where the menu at the path refuses items.
    DebugMenuCommand* addCommand(char const* path, char const* command) const;
    DebugMenuCommand* addHotkeyCommand(char const* path, char const* valueText, char const* command, int key,
                                       int modifierKey) const;
    GraphicalDebugMenuCommand* addGraphicalCommand(MenuPicture const& picture, char const* path,
                                                   char const* command) const;
    /// The last segment doesn't matter.
    DebugMenuSeparator* addSeparator(char const* path) const;

private:
    struct Place {
        DebugMenu* menu;
        MenuText label;
    };

    Place _resolve(std::string_view path) const;

    DebugMenu* _menu;
    DebugMenuHandler* _handler;
    std::string_view _separator;
};

} // namespace dmenu
