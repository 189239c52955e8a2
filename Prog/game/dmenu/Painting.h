#pragma once

#include "cstl/StringF.h"
#include "font3/OwnedFont.h"
#include "gfx/Color.h"
#include "math/Vector.h"

// What menus, and the views around them, draw with. Everything is in pixels and goes through the HUD
// renderer.
namespace dmenu {

inline constexpr gfx::Argb frameColor = 0xFF808080;
inline constexpr gfx::Argb faceColor = 0xFFF0F0F0;
inline constexpr gfx::Argb focusedFaceColor = 0xFFB6B6D2;
inline constexpr gfx::Argb textColor = 0xFF000000;

/// The back buffer's.
math::Vector2 getScreenSize();

void fillRect(math::Vector2 corner, math::Vector2 size, gfx::Argb color);

/// A label or a command. Longer ones are cut.
using MenuText = cstl::StringF<256>;

[[gnu::format(printf, 1, 2)]] MenuText formatText(char const* format, ...);

/// A font, or the lack of one: then texts have no size and are not drawn.
class MenuFont {
public:
    /// Borrows `font`. For null it takes the library's default font, at `defaultScale`, and gives that back
    /// at its end.
    MenuFont(font3::BaseFont* font, float defaultScale);

    float getWidth(char const* text) const;
    float getLineHeight() const;
    /// The baseline of a line whose middle is at `y`.
    float getBaseline(float y) const;

    void draw(char const* text, float x, float baseline, gfx::Argb color) const;

private:
    cstl::WeakPtr<font3::BaseFont> _font;
    font3::OwnedFont _defaultFont;
};

} // namespace dmenu
