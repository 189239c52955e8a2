/*
 * Reads touch 0 of the touch device and converts its place from fractions of the display to
 * viewport pixels. Each getter asks `isActive` first, so a missing device and a missing touch give
 * the same empty answers.
 */
#include "game/ui/InputCursorLowLevel.h"

#include "game/inp/TouchDevice.h"
#include "gfx/rhw/Device.h"

namespace ui {
namespace {

float toViewportPixel(float fraction, int displaySize, uint32_t viewportSize) {
    // With a display of 1000 and a viewport of 800 the margin is 100, so the fraction 0.5 gives
    // 500 - 100 = 400, and 0.05 gives -50, outside the viewport. The cast keeps the margin signed
    // when the viewport is the larger.
    int const margin = (displaySize - static_cast<int>(viewportSize)) / 2;
    return fraction * static_cast<float>(displaySize) - static_cast<float>(margin);
}

math::Vector2 toViewportPixels(math::Vector2 const& position) {
    gfx::rhw::Device const& graphics = *gfx::rhw::Device::instance();
    return {toViewportPixel(position.x, graphics.getParameters().width, graphics.getViewport().width),
            toViewportPixel(position.y, graphics.getParameters().height, graphics.getViewport().height)};
}

} // namespace

InputCursorLowLevel::InputCursorLowLevel() : _device(inp::findTouchDevice()) {}

math::Vector2 InputCursorLowLevel::getPosition() const {
    return isActive() ? _device->getTouch(0)->position() : invalidCursorPosition;
}

math::Vector2 InputCursorLowLevel::getPixelPosition() const {
    return isActive() ? toViewportPixels(getPosition()) : invalidCursorPosition;
}

math::Vector2 InputCursorLowLevel::getPreviousPixelPosition() const {
    return isActive() ? toViewportPixels(_device->getTouch(0)->previousPosition()) : invalidCursorPosition;
}

bool InputCursorLowLevel::isActive() const {
    return _device && _device->getTouchCount() > 0;
}

inp::Finger InputCursorLowLevel::getFinger() const {
    return isActive() ? _device->getTouch(0)->finger : inp::noFinger;
}

bool InputCursorLowLevel::isPressed() const {
    return isActive() && _device->getTouch(0)->isNew();
}

bool InputCursorLowLevel::isReleased() const {
    // Without a touch this is false, so a release shows only while the lifted touch is still
    // listed.
    return isActive() && !_device->getTouch(0)->isDown();
}

} // namespace ui
