#include "swf/LabelController.h"

#include "swf/PlayerLock.h"
#include "swf/TextState.h"

namespace swf {
namespace {

gfx::Argb pack(uint32_t a, uint32_t r, uint32_t g, uint32_t b) {
    return a << 24 | r << 16 | g << 8 | b;
}

} // namespace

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
    auto const lowByte = [](int value) { return static_cast<uint8_t>(value); };
    _state->color = pack(lowByte(a), lowByte(r), lowByte(g), lowByte(b));
}

void LabelController::setColor1(float a, float r, float g, float b) {
    PlayerLock const lock;
    auto const scaled = [](float value) { return cstl::saturate<uint32_t>(value * 255 + 0.5f); };
    _state->color = pack(scaled(a), scaled(r), scaled(g), scaled(b));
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
    _state->fontScale = scale;
}

void LabelController::setDebugHighlight(bool isHighlighted) {
    PlayerLock const lock;
    _state->isHighlighted = isHighlighted;
}

} // namespace swf
