/*
 * Steps a bound variable and keeps the label in line with it. `handleInput` turns a key or a press
 * into one step, and `setValue` limits and stores the result, renews the label and then tells the
 * handlers.
 */
#include "game/dmenu/DebugMenuSlider.h"

#include <algorithm>

namespace dmenu {
namespace {

/// The share of the width, at either end, that works as a button.
constexpr float buttonWidth = 0.25f;

} // namespace

DebugMenuSlider::DebugMenuSlider(char const* name, float* boundValue, Range range, char const* command,
                                 DebugMenuHandler* handler, font3::BaseFont* font)
    : DebugMenuCommand(name, nullptr, command, handler, font),
      _range(range),
      _boundValue(boundValue),
      _name(name) {
    // The label needs `_name` and `_boundValue`, which are set only after the base has been built.
    _updateLabel();
}

void DebugMenuSlider::setValue(float value) {
    if (!_boundValue) {
        return;
    }
    *_boundValue = std::min(std::max(value, _range.minValue), _range.maxValue);
    _updateLabel();
    // Sent even if the limit left the value unchanged.
    sendCommand(formatText("%s:%s", getCommand(), _name.c_str()).c_str());
}

bool DebugMenuSlider::handleInput(MenuInput const& input) {
    if (!isFocused()) {
        return false;
    }
    // In a cell 200 wide, a press left of 50 steps down and one right of 150 steps up.
    if (input.left || isPressed(input, 0, buttonWidth)) {
        setValue(getValue() - _range.step);
        return true;
    }
    if (input.right || isPressed(input, 1 - buttonWidth, 1)) {
        setValue(getValue() + _range.step);
        return true;
    }
    return false;
}

void DebugMenuSlider::_updateLabel() {
    setText(formatText("< %s:%f >", _name.c_str(), getValue()).c_str(), nullptr);
}

} // namespace dmenu
