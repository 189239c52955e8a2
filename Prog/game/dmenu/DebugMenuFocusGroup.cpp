/*
 * Owns a set of menus and decides which of them gets the input. `_focused` points at a menu in
 * `_entries`, and adding and removing keep it set as long as there is an entry; `_focus` and
 * `_stepFocus` rely on that. `update` moves the focus by keys, while `handleInput` offers the
 * input to the focused menu and then to the rest, and moves the focus to the one that uses it.
 */
#include "game/dmenu/DebugMenuFocusGroup.h"

#include "game/dmenu/DebugMenuKeyboard.h"
#include "game/inp/Manager.h"
#include "game/inp/events/EdgeEvents.h"
#include "game/inp/events/KeyEvents.h"
#include "game/inp/events/LogicEvents.h"

#include <algorithm>

namespace dmenu {
namespace {

constexpr size_t eventCapacity = 16;

} // namespace

// Both events share one stroke, which is true only as the key goes down, so holding it makes one
// step. They differ in the reverse key, so at most one of them is true.
DebugMenuFocusGroup::DebugMenuFocusGroup() : _events(inp::Manager::instance(), eventCapacity) {
    inp::EVENT* const stroke =
        new inp::EVENT_SINGLE_FRONT(&_events, inp::createKeyEvent(_events, KeyNextMenu));
    inp::EVENT* const reverse = inp::createKeyEvent(_events, KeyReverse);
    _next = new inp::EVENT_AND(&_events, new inp::EVENT_NOT(&_events, reverse), stroke);
    _previous = new inp::EVENT_AND(&_events, reverse, stroke);
}

// A menu may be added only once, since two entries would delete it twice. Later menus start
// collapsed because the focus is taken.
void DebugMenuFocusGroup::addMenu(DebugMenu* menu, math::Vector2 corner) {
    _entries.push_back({std::unique_ptr<DebugMenu>(menu), corner});
    if (_focused) {
        menu->collapse();
    } else {
        _focused = menu;
    }
}

void DebugMenuFocusGroup::removeMenu(DebugMenu* menu) {
    // Compared before the erasure, which deletes the menu.
    bool const hadFocus = menu == _focused;
    std::erase_if(_entries, [menu](Entry const& entry) { return entry.menu.get() == menu; });
    if (hadFocus) {
        _focused = _entries.empty() ? nullptr : _entries.front().menu.get();
    }
}

void DebugMenuFocusGroup::setMenuRect(DebugMenu const* menu, math::Vector2 corner) {
    // A menu that isn't in the group yields an index past the end, and the call does nothing.
    if (size_t const index = _indexOf(menu); index < _entries.size()) {
        _entries[index].corner = corner;
    }
}

void DebugMenuFocusGroup::moveMenu(DebugMenu const* menu, math::Vector2 delta) {
    if (size_t const index = _indexOf(menu); index < _entries.size()) {
        _entries[index].corner.x += delta.x;
        _entries[index].corner.y += delta.y;
    }
}

void DebugMenuFocusGroup::update(float elapsed) {
    _events.update(elapsed);
    if (_focused && (_next->refresh() || _previous->refresh())) {
        // If it was `_previous` that fired, `_next->state` is false, which means backward.
        _stepFocus(_next->state);
    }
}

void DebugMenuFocusGroup::draw(math::Vector2 position) const {
    // The second pass draws just the focused menu, so that it covers the others where they
    // overlap.
    for (bool const drawsFocused : {false, true}) {
        for (auto const& [menu, corner] : _entries) {
            if ((menu.get() == _focused) == drawsFocused) {
                menu->draw({position.x + corner.x, position.y + corner.y});
            }
        }
    }
}

bool DebugMenuFocusGroup::handleInput(MenuInput const& input) {
    if (!_focused) {
        return false;
    }
    // The input counts from the group's corner: a pointer at (130, 50) becomes (30, 10) for a menu
    // whose corner is (100, 40).
    if (_focused->handleInput(input.relativeTo(_entries[_indexOf(_focused)].corner))) {
        return true;
    }
    // By index, because a handler may add a menu meanwhile.
    for (size_t index = 0; index < _entries.size(); ++index) {
        // Adding an entry may move the entries in memory, but not the menus they own, so this
        // pointer still holds after the handler.
        DebugMenu* const menu = _entries[index].menu.get();
        if (menu->handleInput(input.relativeTo(_entries[index].corner))) {
            _focus(menu);
            return true;
        }
    }
    return false;
}

size_t DebugMenuFocusGroup::_indexOf(DebugMenu const* menu) const {
    return std::ranges::find(_entries, menu, [](Entry const& entry) { return entry.menu.get(); }) -
           _entries.begin();
}

void DebugMenuFocusGroup::_stepFocus(bool forward) {
    size_t const count = _entries.size();
    size_t const start = _indexOf(_focused);
    // With four menus and the focus on 1, forward tries 2, 3, 0 and backward 0, 3, 2. Adding
    // `count - distance` keeps the unsigned sum from going below zero. The start itself is never
    // tried, so the focus stays if no other menu is open.
    for (size_t distance = 1; distance < count; ++distance) {
        DebugMenu* const menu =
            _entries[(start + (forward ? distance : count - distance)) % count].menu.get();
        if (menu->isOpen()) {
            _focus(menu);
            return;
        }
    }
}

void DebugMenuFocusGroup::_focus(DebugMenu* menu) {
    // Without this test a menu that already has the focus would be collapsed by its own use of
    // input.
    if (menu != _focused) {
        _focused->collapse();
        _focused = menu;
    }
}

} // namespace dmenu
