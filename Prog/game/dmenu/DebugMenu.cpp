/*
 * Lays out a menu's items, moves the focus among them and passes input down to them. Drawing,
 * input and the search under the pointer share one walk over the layout, so they agree on where
 * each item is. Input goes to the items first, then to the pointer and last to the direction keys;
 * whichever uses it up ends the search. `_items` owns the items, while `_subMenus` holds plain
 * pointers to some of them and has to be kept in step.
 */
#include "game/dmenu/DebugMenu.h"

#include "game/dmenu/DebugSubMenu.h"

#include <algorithm>
#include <cstring>

namespace dmenu {

math::Vector2 DebugMenu::getSize() const {
    Axis const across = crossOf(_axis);
    math::Vector2 size = {0, 0};
    for (auto const& item : _items) {
        math::Vector2 const itemSize = item->getSize(SizeMode::Layout);
        along(size, _axis) += along(itemSize, _axis);
        along(size, across) = std::max(along(size, across), along(itemSize, across));
    }
    return size;
}

// Walks the items from `origin` and wraps after the one that passes the limit. With a limit of 100
// and items 40 long, the third ends at 120, so the fourth starts a new row. Rows are as far apart
// as the thickest item of the whole menu. A test that returns false must leave its item alive,
// because its size is read next.
template <class Test>
DebugMenuItem* DebugMenu::_findInLayout(math::Vector2 origin, Test test) const {
    math::Vector2 position = origin;
    // By index, because a handler may add items meanwhile.
    for (size_t index = 0; index < _items.size(); ++index) {
        DebugMenuItem& item = *_items[index];
        if (test(item, position)) {
            return &item;
        }
        along(position, _axis) += along(item.getSize(SizeMode::Layout), _axis);
        if (_wrapLength > 0 &&
            along(position, _axis) - along(origin, _axis) > static_cast<float>(_wrapLength)) {
            along(position, _axis) = along(origin, _axis);
            along(position, crossOf(_axis)) += along(getSize(), crossOf(_axis));
        }
    }
    return nullptr;
}

DebugMenuItem* DebugMenu::addItem(DebugMenuItem* item) {
    _items.emplace_back(item);
    item->setParent(this);
    return item;
}

void DebugMenu::removeItem(DebugMenuItem* item) {
    // The plain pointer goes first, since erasing from `_items` deletes the object.
    std::erase_if(_subMenus, [item](DebugMenuItem const* subMenu) { return subMenu == item; });
    std::erase_if(_items, [item](auto const& held) { return held.get() == item; });
}

void DebugMenu::clear() {
    // Lets the items of an open menu close and lose their focus while they still exist. The menu
    // itself stays open.
    collapse();
    _subMenus.clear();
    _items.clear();
}

DebugSubMenu* DebugMenu::findSubMenu(char const* name) const {
    auto const found = std::ranges::find_if(_subMenus, [name](DebugSubMenu const* subMenu) {
        return std::strcmp(subMenu->getText(), name) == 0;
    });
    return found != _subMenus.end() ? *found : nullptr;
}

DebugMenuItem* DebugMenu::getFocusedItem() const {
    auto const found = std::ranges::find_if(_items, &DebugMenuItem::isFocused);
    return found != _items.end() ? found->get() : nullptr;
}

DebugSubMenu* DebugMenu::getFocusedSubMenu() const {
    auto const found = std::ranges::find_if(_subMenus, &DebugMenuItem::isFocused);
    return found != _subMenus.end() ? *found : nullptr;
}

void DebugMenu::open() {
    _isOpened = true;
    if (!_items.empty()) {
        _items.front()->setFocus();
        _releaseOthers(_items.front().get());
    }
}

void DebugMenu::close() {
    // Must come before the flag is cleared, because `collapse` does nothing on a closed menu.
    collapse();
    _isOpened = false;
}

void DebugMenu::collapse() {
    if (_isOpened) {
        _releaseOthers(nullptr);
    }
}

void DebugMenu::_releaseOthers(DebugMenuItem const* kept) {
    for (auto const& item : _items) {
        if (item.get() != kept) {
            item->close();
            item->clearFocus();
        }
    }
}

void DebugMenu::draw(math::Vector2 position) const {
    if (_isOpened) {
        // The test answers false for each item, so the walk reaches them all.
        _findInLayout(position, [](DebugMenuItem const& item, math::Vector2 corner) {
            item.draw(corner);
            return false;
        });
    }
}

bool DebugMenu::handleInput(MenuInput const& input) {
    if (!_isOpened) {
        return false;
    }
    auto const takesInput = [&](DebugMenuItem& item, math::Vector2 corner) {
        return item.handleInput(input.relativeTo(corner));
    };
    auto const isUnderPointer = [&](DebugMenuItem const& item, math::Vector2 corner) {
        math::Vector2 const point = input.relativeTo(corner).pointer;
        if (point.x < 0 || point.y < 0) {
            return false;
        }
        math::Vector2 const cell = item.getCellSize(SizeMode::Layout);
        return point.x < cell.x && point.y < cell.y;
    };

    if (DebugMenuItem const* const item = _findInLayout({0, 0}, takesInput)) {
        _releaseOthers(item);
        return true;
    }
    // The input counts as used even if the item under the pointer refuses the focus.
    if (DebugMenuItem* const item = _findInLayout({0, 0}, isUnderPointer)) {
        item->setFocus();
        _releaseOthers(item);
        return true;
    }
    return _navigate(input);
}

bool DebugMenu::_navigate(MenuInput const& input) {
    // A bar moves its focus with left and right, and uses down to enter a submenu and up to leave
    // it. A column moves with up and down, enters with right and leaves with left.
    bool const isBar = _axis == Axis::Bar;
    bool const previous = isBar ? input.left : input.up;
    bool const next = isBar ? input.right : input.down;
    bool const back = isBar ? input.up : input.left;
    bool const forward = isBar ? input.down : input.right;

    if (!_items.empty() && (previous || next)) {
        _moveFocus(previous, next);
        return true;
    }
    DebugSubMenu* const subMenu = getFocusedSubMenu();
    // The first focused submenu must also be the first focused item, or enter and leave have no
    // clear target.
    if (!subMenu || subMenu != getFocusedItem()) {
        return false;
    }
    if (forward) {
        subMenu->activate();
        _releaseOthers(subMenu);
        return true;
    }
    if (back && subMenu->isOpen()) {
        subMenu->close();
        return true;
    }
    return false;
}

void DebugMenu::_moveFocus(bool toPrevious, bool toNext) {
    size_t index = std::ranges::find_if(_items, &DebugMenuItem::isFocused) - _items.begin();
    // Without a focused item, a step back tries the last item and a step forward the first.
    if (index == _items.size()) {
        if (toPrevious) {
            _items.back()->setFocus();
        }
        if (toNext) {
            _items.front()->setFocus();
        }
        return;
    }

    // Walking on from an open submenu opens the next one.
    bool const wasOpen = _items[index]->isOpen();
    _items[index]->close();
    _items[index]->clearFocus();
    if (toPrevious) {
        index = _stepFocus(index, -1, wasOpen);
    }
    if (toNext) {
        _stepFocus(index, 1, wasOpen);
    }
}

// Passes over items that refuse the focus and stops at the end of the list without wrapping. With
// four items, a step forward from 1 gives the focus to 3 if 2 refuses, and returns 3. The list
// must not be empty, because `end` is taken from its size minus one.
size_t DebugMenu::_stepFocus(size_t from, int direction, bool activates) {
    size_t const end = direction < 0 ? 0 : _items.size() - 1;
    size_t index = from;
    while (index != end) {
        // Adding -1 to the unsigned index gives the index before it; the loop ends at 0, so it
        // can't go below.
        index += direction;
        if (_items[index]->setFocus()) {
            if (activates) {
                _items[index]->activate();
            }
            break;
        }
    }
    return index;
}

} // namespace dmenu
