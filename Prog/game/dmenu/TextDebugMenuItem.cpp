/*
 * The item reports the size its texts need, then paints a frame, the label at the left and the
 * value at the right of its cell. getSize and draw share the same margin and must change together.
 */
#include "game/dmenu/TextDebugMenuItem.h"

namespace dmenu {
namespace {

constexpr float defaultFontScale = 0.5f;

} // namespace

TextDebugMenuItem::TextDebugMenuItem(char const* label, char const* value, font3::BaseFont* font)
    : _label(label), _value(value), _font(font, defaultFontScale) {}

void TextDebugMenuItem::setText(char const* label, char const* value) {
    _label = label;
    if (value) {
        _value = value;
    }
}

math::Vector2 TextDebugMenuItem::getSize(SizeMode) const {
    // Each text brings one whole margin: a label of 100 and a value of 40 need 100 + 12 + 40 + 12
    // = 164. In a cell that wide, draw leaves 6 at either end and 12 between the texts.
    float width = _font.getWidth(getText()) + margin.x;
    if (char const* const value = getValueText()) {
        width += _font.getWidth(value) + margin.x;
    }
    return {width, _font.getLineHeight() + margin.y};
}

void TextDebugMenuItem::draw(math::Vector2 position) const {
    math::Vector2 const cell = getCellSize(SizeMode::Text);
    drawFrame(position, cell);

    float const baseline = _font.getBaseline(position.y + cell.y / 2);
    _font.draw(getText(), position.x + margin.x / 2, baseline, textColor);
    if (char const* const value = getValueText()) {
        _font.draw(value, position.x + cell.x - margin.x / 2 - _font.getWidth(value), baseline, textColor);
    }
}

void TextDebugMenuItem::drawFrame(math::Vector2 position, math::Vector2 size) const {
    fillRect(position, size, frameColor);
    // Inset by one pixel on each side, so the first rectangle stays visible as a border.
    fillRect({position.x + 1, position.y + 1}, {size.x - 2, size.y - 2},
             _isFocused ? focusedFaceColor : faceColor);
}

bool TextDebugMenuItem::setFocus() {
    sendFocused(this);
    // Set after the call, so the item ends up focused even if a handler clears its focus
    // meanwhile.
    _isFocused = true;
    return true;
}

} // namespace dmenu
