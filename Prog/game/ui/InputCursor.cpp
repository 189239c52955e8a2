#include "game/ui/InputCursor.h"

#include "game/ui/SwipeDetectorTouchBased.h"

#include <utility>

namespace ui {
namespace {

/// In pixels.
constexpr float minMovement = 0.01f;

bool isValid(math::Vector2 const& position) {
    return position != InputCursorLowLevel::invalidCursorPosition;
}

} // namespace

InputCursor::InputCursor() : _swipeDetector(std::make_unique<SwipeDetectorTouchBased>()) {}

void InputCursor::update(uint32_t milliseconds) {
    pressed = _lowLevel.isPressed();
    bool const wasReleased = std::exchange(released, _lowLevel.isReleased());

    math::Vector2 const pixel = _lowLevel.getPixelPosition();
    previousHit = hit;
    hit = isValid(pixel) ? MovieHit::at(pixel) : MovieHit();
    _moveTo(pixel, milliseconds);
    _swipeDetector->update(milliseconds, _lowLevel);

    int64_t const previousWheel = std::exchange(_wheel, _lowLevel.getWheel());
    wheelUp = _wheel > previousWheel;
    wheelDown = _wheel < previousWheel;

    _updatePressTarget(wasReleased);
}

void InputCursor::_moveTo(math::Vector2 const& pixel, uint32_t milliseconds) {
    previousPosition = position;
    moved = std::abs(position.x - pixel.x) > minMovement || std::abs(position.y - pixel.y) > minMovement;
    if (moved) {
        position = pixel;
    }
    // A finger that has just come down has not moved, wherever the last one was.
    if (pressed || (isValid(position) && !isValid(previousPosition))) {
        velocity = math::v2Zero;
    } else if (moved && isValid(position) && milliseconds != 0) {
        velocity = (position - previousPosition) * (1000 / static_cast<float>(milliseconds));
    }
}

void InputCursor::_updatePressTarget(bool wasReleased) {
    previousPressTarget = pressTarget;
    if (pressed) {
        pressTarget = hit;
        dragDelta = math::v2Zero;
    } else if (released || wasReleased || !_lowLevel.isActive()) {
        // A touch that was pressed and released in one frame has kept its target until now.
        pressTarget = {};
    } else if (pressTarget) {
        dragDelta = position - previousPosition;
    }
}

} // namespace ui
