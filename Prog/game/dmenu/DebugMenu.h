#pragma once

#include "game/dmenu/DebugMenuItem.h"

#include <memory>
#include <vector>

namespace dmenu {

class DebugSubMenu;

/// The direction in which a menu's items follow each other.
enum class Axis { Bar, Column };

constexpr Axis crossOf(Axis axis) {
    return axis == Axis::Bar ? Axis::Column : Axis::Bar;
}

/// The component of a position or size in that direction.
constexpr float& along(math::Vector2& vector, Axis axis) {
    return axis == Axis::Bar ? vector.x : vector.y;
}

constexpr float along(math::Vector2 const& vector, Axis axis) {
    return axis == Axis::Bar ? vector.x : vector.y;
}

/// A row or column of items. It is drawn, and takes input, only while it is open. UI thread only.
class DebugMenu {
public:
    explicit DebugMenu(Axis axis) : _axis(axis) {}
    DebugMenu(DebugMenu const&) = delete;
    DebugMenu& operator=(DebugMenu const&) = delete;
    virtual ~DebugMenu() = default;

    Axis getAxis() const { return _axis; }
    /// The item that reaches beyond this many pixels is the last of its row or column. Negative for no limit.
    void setWrapLength(int length) { _wrapLength = length; }
    /// As if it didn't wrap.
    math::Vector2 getSize() const;

    /// Takes the item over and gives it back. A menu that refuses gives null, and the item stays the
    /// caller's.
    virtual DebugMenuItem* addItem(DebugMenuItem* item);

    /// Makes an item and adds it.
    template <class Item, class... Arguments>
    Item* add(Arguments&&... arguments) {
        auto item = std::make_unique<Item>(std::forward<Arguments>(arguments)...);
        return addItem(item.get()) ? item.release() : nullptr;
    }

    /// Deletes the item, if it is one of this menu's.
    virtual void removeItem(DebugMenuItem* item);
    virtual void clear();

    /// Called by a submenu that has become one of the items.
    void addSubMenu(DebugSubMenu* subMenu) { _subMenus.push_back(subMenu); }
    /// By its exact label. All three give null when there is none.
    DebugSubMenu* findSubMenu(char const* name) const;
    DebugMenuItem* getFocusedItem() const;
    DebugSubMenu* getFocusedSubMenu() const;

    /// Gives the first item the focus.
    virtual void open();
    virtual void close();
    /// Closes the items and takes their focus away, but stays open itself.
    void collapse();
    virtual bool isOpen() const { return _isOpened; }

    virtual void draw(math::Vector2 position) const;
    /// Offers the input to the items, then lets the pointer move the focus, and last the direction keys. True
    /// when one of them has used it up.
    virtual bool handleInput(MenuInput const& input);

private:
    /// The first item for which `test(item, position)` holds, or null.
    template <class Test>
    DebugMenuItem* _findInLayout(math::Vector2 origin, Test test) const;
    /// Closes all items but `kept`, which may be null, and takes their focus away.
    void _releaseOthers(DebugMenuItem const* kept);

    bool _navigate(MenuInput const& input);
    void _moveFocus(bool toPrevious, bool toNext);
    /// Gives the focus to the nearest item in that direction that takes it. Answers where the walk ended.
    size_t _stepFocus(size_t from, int direction, bool activates);

    Axis const _axis;
    bool _isOpened = false;
    int _wrapLength = -1;
    std::vector<std::unique_ptr<DebugMenuItem>> _items;
    /// Those of the items that are menus themselves.
    std::vector<DebugSubMenu*> _subMenus;
};

} // namespace dmenu
