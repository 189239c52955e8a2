#pragma once

#include "game/dmenu/TextDebugMenuItem.h"

namespace gfx::rhw {
class RenderTarget;
}

namespace dmenu {

/// A part of a render target, and how many pixels it takes in a menu.
struct MenuPicture {
    /// Outlives the item that shows it.
    gfx::rhw::RenderTarget* renderTarget;
    math::Vector2 uvMin;
    math::Vector2 uvMax;
    math::Vector2 imageSize;
};

/// Shows a picture. Its label appears beside that while it has the focus.
class GraphicalDebugMenuItem : public TextDebugMenuItem {
public:
    GraphicalDebugMenuItem(MenuPicture const& picture, char const* label, char const* value,
                           font3::BaseFont* font)
        : TextDebugMenuItem(label, value, font), _picture(picture) {}

    math::Vector2 getSize(SizeMode mode) const override;
    void draw(math::Vector2 position) const override;

private:
    void _drawPicture(math::Vector2 position, math::Vector2 cell) const;

    MenuPicture const _picture;
};

/// A picture that works like a `DebugMenuCommand`.
class GraphicalDebugMenuCommand final : public GraphicalDebugMenuItem {
public:
    GraphicalDebugMenuCommand(MenuPicture const& picture, char const* label, char const* value,
                              char const* command, DebugMenuHandler* handler)
        : GraphicalDebugMenuItem(picture, label, value, nullptr), _command(command) {
        addHandler(handler);
    }

    void activate() override { sendActivated(this, _command.c_str()); }

private:
    cstl::StringDC<char> const _command;
};

} // namespace dmenu
