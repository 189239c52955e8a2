/*
 * Draws text on a grid that is stretched over the viewport. `begin` works out the cell size and
 * the font scale, which `draw` then uses, so it has to come first; `end` flushes the HUD renderer.
 */
#include "stats/TextModeRenderer.h"

#include "font3/DrawText.h"
#include "font3/FontLibrary.h"
#include "gfx/rhw/Device.h"

#include <algorithm>

namespace stats {

TextModeRenderer::TextModeRenderer(int columns, int rows)
    : _font(_library->createDefaultFont()),
      _cellCounts(static_cast<float>(columns), static_cast<float>(rows)) {}

TextModeRenderer::~TextModeRenderer() {
    _library->destroyFont(_font);
}

void TextModeRenderer::begin() {
    gfx::rhw::Viewport const viewport = gfx::rhw::Device::instance()->getViewport();
    _cellSize = {static_cast<float>(viewport.width) / _cellCounts.x,
                 static_cast<float>(viewport.height) / _cellCounts.y};
    if (_font) {
        // The tighter of width and height decides, so that the widest glyph and the full line
        // height both fit. The screen scale is divided out, so that multiplied by the user scale
        // it gives `fit`.
        float const fit = std::min(_cellSize.x / _font->getMaxGlyphWidth(),
                                   _cellSize.y / (_font->getAscent() + _font->getDescent()));
        _font->setUserScale(fit / _font->screenScale());
    }
}

void TextModeRenderer::draw(int column, int row, std::string_view text, gfx::Argb color) const {
    if (!_font) {
        return;
    }
    float const baseline = static_cast<float>(row) * _cellSize.y + _font->totalScale() * _font->getAscent();
    for (char const& character : text) {
        float width = 0;
        float top = 0;
        float depth = 0;
        // Characters are measured and drawn one by one to keep a proportional font on the grid: a
        // glyph 6 wide in a cell of 10 starts 2 further in.
        font3::measureText(_font, &character, width, top, depth, 1);
        float const x = static_cast<float>(column++) * _cellSize.x + (_cellSize.x - width) / 2;
        font3::drawText(_font, &character, x, baseline, color, 1);
    }
}

void TextModeRenderer::end() const {
    rend::FastHUDRenderer::instance()->flush();
}

} // namespace stats
