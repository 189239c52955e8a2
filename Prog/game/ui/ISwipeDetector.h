#pragma once

#include <cstdint>

namespace ui {

class InputCursor;

/// Tells of a swipe, in the one frame that follows it.
class ISwipeDetector {
public:
    virtual ~ISwipeDetector() = default;

    virtual void update(uint32_t milliseconds, InputCursor const& cursor) = 0;

    bool isSwipeLeft() const { return _directionX < 0; }
    bool isSwipeRight() const { return _directionX > 0; }
    bool isSwipeUp() const { return _directionY < 0; }
    bool isSwipeDown() const { return _directionY > 0; }

protected:
    /// Each -1, 0 or 1.
    int _directionX = 0;
    int _directionY = 0;
};

} // namespace ui
