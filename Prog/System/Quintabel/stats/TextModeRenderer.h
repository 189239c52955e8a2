#pragma once

#include "crt/Component.h"
#include "gfx/Color.h"
#include "math/Vector.h"

#include <string_view>

namespace font3 {
class BaseFont;
class FontLibrary;
} // namespace font3

namespace stats {

/// Treats the viewport as a grid of character cells, and writes into them with the default font. For the
/// thread that draws.
class TextModeRenderer {
public:
    TextModeRenderer(int columns, int rows);
    ~TextModeRenderer();

    /// Fits the font into the cells of the present viewport; due before each frame's texts.
    void begin();
    /// Centres each character in its cell.
    void draw(int column, int row, std::string_view text, gfx::Argb color) const;
    void end() const;

private:
    crt::ComponentUse<font3::FontLibrary> _library;
    /// Null when the library has no default font; nothing is drawn then.
    font3::BaseFont* _font;
    math::Vector2 _cellCounts;
    /// In pixels.
    math::Vector2 _cellSize = math::v2Zero;
};

} // namespace stats
