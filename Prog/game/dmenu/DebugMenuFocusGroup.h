#pragma once

#include "game/dmenu/DebugMenu.h"
#include "game/inp/EventGroup.h"

namespace dmenu {

/// Several menus that share one stream of input. The one with the focus is asked first and drawn on top.
/// `KeyNextMenu` passes the focus on, and so does a menu's use of some input. UI thread only.
class DebugMenuFocusGroup {
public:
    DebugMenuFocusGroup();

    /// Takes the menu over. `corner` is its offset from the group's position. The first menu gets the focus.
    void addMenu(DebugMenu* menu, math::Vector2 corner);
    /// Deletes the menu, if it is one of the group's.
    void removeMenu(DebugMenu* menu);
    void setMenuRect(DebugMenu const* menu, math::Vector2 corner);
    void moveMenu(DebugMenu const* menu, math::Vector2 delta);

    /// Null only while the group is empty.
    DebugMenu* getFocusedMenu() const { return _focused; }

    /// Once a frame, for the keys that move the focus.
    void update(float elapsed);
    void draw(math::Vector2 position) const;
    bool handleInput(MenuInput const& input);

private:
    struct Entry {
        std::unique_ptr<DebugMenu> menu;
        math::Vector2 corner;
    };

    /// The count of entries when there is none.
    size_t _indexOf(DebugMenu const* menu) const;
    /// To the nearest open menu, going round.
    void _stepFocus(bool forward);
    void _focus(DebugMenu* menu);

    inp::EVENT_GROUP _events;
    inp::EVENT* _next;
    inp::EVENT* _previous;
    std::vector<Entry> _entries;
    DebugMenu* _focused = nullptr;
};

} // namespace dmenu
