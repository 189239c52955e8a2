#pragma once

#include "game/dmenu/MenuInput.h"

namespace dmenu {

class DebugMenu;

/// Only picture items have more than one size.
enum class SizeMode { Layout, Image, Text };

/// An entry of a menu, which owns it. Positions and sizes are in pixels.
class DebugMenuItem {
public:
    DebugMenuItem() = default;
    DebugMenuItem(DebugMenuItem const&) = delete;
    DebugMenuItem& operator=(DebugMenuItem const&) = delete;
    virtual ~DebugMenuItem() = default;

    virtual math::Vector2 getSize(SizeMode mode) const = 0;
    /// Its size, made as thick as its menu.
    math::Vector2 getCellSize(SizeMode mode) const;

    virtual void draw(math::Vector2 position) const = 0;
    /// True when it has used the input up.
    virtual bool handleInput(MenuInput const& /*input*/) { return false; }

    virtual void activate() = 0;
    /// These two concern whatever the item can open.
    virtual void close() {}
    virtual bool isOpen() const { return false; }

    /// False when it can't take the focus.
    virtual bool setFocus() = 0;
    virtual void clearFocus() = 0;
    virtual bool isFocused() const = 0;

    /// Its label; null for an item that has none.
    virtual char const* getText() const = 0;

    /// Called by the menu that takes the item.
    virtual void setParent(DebugMenu* menu) { _parent = menu; }
    DebugMenu* getParent() const { return _parent; }

private:
    DebugMenu* _parent = nullptr;
};

/// An item that is activated by a press inside its cell, and by the confirm key while it has the focus.
class DebugMenuItemInput : public DebugMenuItem {
public:
    bool handleInput(MenuInput const& input) override;

protected:
    /// Whether the input is a press in the part of the cell between these fractions of its width.
    bool isPressed(MenuInput const& input, float from = 0, float to = 1) const;
};

/// A grey bar.
class DebugMenuSeparator final : public DebugMenuItem {
public:
    math::Vector2 getSize(SizeMode) const override { return {5, 5}; }
    void draw(math::Vector2 position) const override;
    void activate() override {}
    bool setFocus() override { return false; }
    void clearFocus() override {}
    bool isFocused() const override { return false; }
    char const* getText() const override { return nullptr; }
};

} // namespace dmenu
