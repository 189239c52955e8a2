#pragma once

#include "game/dmenu/DebugMenu.h"
#include "game/dmenu/TextDebugMenuItem.h"

namespace dmenu {

/// A menu that is an item of another. It opens to the right of its label in a column, and below it in a bar.
class DebugSubMenu : public DebugMenu, public TextDebugMenuItem {
public:
    DebugSubMenu(Axis axis, char const* label, font3::BaseFont* font = nullptr)
        : DebugMenu(axis), TextDebugMenuItem(label, nullptr, font) {}

    // Without an argument that of the menu, and with one that of its label.
    using DebugMenu::getSize;
    using TextDebugMenuItem::getSize;

    void draw(math::Vector2 position) const override { drawWithItem(position); }
    void drawWithItem(math::Vector2 position) const;
    bool handleInput(MenuInput const& input) override;

    void activate() override { open(); }
    void close() override { DebugMenu::close(); }
    bool isOpen() const override { return DebugMenu::isOpen(); }

    /// In a column its label gets an arrow.
    void setParent(DebugMenu* menu) override;

private:
    /// From the label's corner to the menu's.
    math::Vector2 _menuOffset() const;
};

} // namespace dmenu
