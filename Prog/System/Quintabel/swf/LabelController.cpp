/*
 * Passes each call on to the text state behind a label. Every setter holds the player lock until
 * it returns, so another thread that takes the lock never sees half a change; the getters read
 * without it.
 */
#include "swf/LabelController.h"

#include "swf/PlayerLock.h"
#include "swf/TextState.h"

namespace swf {

void LabelController::setText(char const* text) {
    PlayerLock const lock;
    _state->setText(text);
}

void LabelController::setTextW(utils::Utf16 const* text) {
    PlayerLock const lock;
    _state->setTextW(text);
}

char const* LabelController::getText() const {
    return _state->getText();
}

utils::Utf16 const* LabelController::getTextW() const {
    return _state->getTextW();
}

void LabelController::setColor255(int a, int r, int g, int b) {
    PlayerLock const lock;
    // Returns the colour type because a bare byte would become an int, in which 255 << 24 doesn't
    // fit. 300 is cut to 44, and -1 to 255.
    auto const lowByte = [](int value) -> gfx::Argb { return static_cast<uint8_t>(value); };
    _state->color = lowByte(a) << 24 | lowByte(r) << 16 | lowByte(g) << 8 | lowByte(b);
}

void LabelController::setColor1(float a, float r, float g, float b) {
    PlayerLock const lock;
    // The colour takes alpha last, unlike the parameters.
    _state->color = gfx::Color{r, g, b, a}.toArgb();
}

void LabelController::setFont(char const* name) {
    PlayerLock const lock;
    _state->setFont(name);
}

font3::BaseFont* LabelController::getFont() const {
    return _state->getFont();
}

void LabelController::setSizes(float width, float height) {
    PlayerLock const lock;
    _state->boxWidth = width;
    _state->boxHeight = height;
}

void LabelController::forceSetFontScale(float scale) {
    PlayerLock const lock;
    _state->setFontScale(scale);
}

void LabelController::setDebugHighlight(bool isHighlighted) {
    PlayerLock const lock;
    _state->isHighlighted = isHighlighted;
}

} // namespace swf
