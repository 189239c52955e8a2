/*
 * Turns the first touch into what it did in one frame: finger, movement, speed, hits and wheel
 * steps. `update` reads the finger first, because `isFollowing` then decides whether the old
 * position still counts. The swipe detector runs after the press target is settled, since it is
 * handed this whole cursor.
 */
#include "game/ui/InputCursor.h"

#include "game/inp/Manager.h"
#include "game/ui/SwipeDetectorTouchBased.h"

#include <utility>

namespace ui {
namespace {

bool isValid(math::Vector2 const& position) {
    return position != InputCursorLowLevel::invalidCursorPosition;
}

} // namespace

InputCursor::InputCursor() : _swipeDetector(std::make_unique<SwipeDetectorTouchBased>()) {}

void InputCursor::update(uint32_t milliseconds) {
    _readFinger();
    math::Vector2 const pixel = _lowLevel.getPixelPosition();
    previousHit = hit;
    hit = isValid(pixel) ? MovieHit::at(pixel) : MovieHit();
    _moveTo(pixel, milliseconds);
    _updatePressTarget();
    _swipeDetector->update(milliseconds, *this);

    int64_t const previousWheel = std::exchange(_wheel, _lowLevel.getWheel());
    wheelUp = _wheel > previousWheel;
    wheelDown = _wheel < previousWheel;
}

void InputCursor::_readFinger() {
    uint32_t const frameNumber = inp::Manager::instance() ? inp::Manager::instance()->getFrameNumber() : 0;
    // From frame 10 to frame 12 the difference is 2, so a finger seen in frame 10 isn't taken for
    // the last frame's.
    bool const hasMissedFrames = frameNumber - std::exchange(_frameNumber, frameNumber) > 1;
    previousFinger = hasMissedFrames ? inp::noFinger : finger;
    finger = _lowLevel.getFinger();
    pressed = _lowLevel.isPressed();
    released = _lowLevel.isReleased();
}

void InputCursor::_moveTo(math::Vector2 const& pixel, uint32_t milliseconds) {
    previousPosition = isFollowing() ? position : InputCursorLowLevel::invalidCursorPosition;
    movement = isFollowing() ? pixel - position : math::v2Zero;
    position = pixel;

    previousVelocity = velocity;
    if (!isFollowing()) {
        velocity = math::v2Zero;
    } else if (movement != math::v2Zero && milliseconds != 0) {
        // 5 pixels in 20 ms give 5 * 50 = 250 pixels a second. A finger that rests keeps its last
        // velocity.
        velocity = movement * (1000 / static_cast<float>(milliseconds));
    }
}

void InputCursor::_updatePressTarget() {
    previousPressTarget = pressTarget;
    if (pressed) {
        // Even if it is released in the same frame.
        pressPosition = _lowLevel.getPreviousPixelPosition();
        pressTarget = MovieHit::at(pressPosition);
        _pressFinger = finger;
    } else if (released || finger != _pressFinger) {
        // A tap that ends in the frame of its press still has its target there, and loses it here
        // in the next.
        pressTarget = {};
    }
}

} // namespace ui
