#pragma once

#include "game/inp/Finger.h"
#include "math/Vector.h"

namespace inp {
class TouchDevice;
}

namespace ui {

/// The first touch of the touch device, seen as a pointer. UI thread only.
class InputCursorLowLevel {
public:
    /// Where the pointer is without a touch, in any unit.
    static constexpr math::Vector2 invalidCursorPosition{-999999, -999999};

    /// The device, if there is one now, must outlive it.
    InputCursorLowLevel();

    /// In fractions of the display.
    math::Vector2 getPosition() const;
    /// In the pixels of a viewport that lies in the middle of the display.
    math::Vector2 getPixelPosition() const;
    /// The same a frame ago, or where a touch that began in this frame came down.
    math::Vector2 getPreviousPixelPosition() const;

    bool isActive() const;
    /// `noFinger` without a touch.
    inp::Finger getFinger() const;
    /// Whether the touch began, or ended, in this frame.
    bool isPressed() const;
    bool isReleased() const;
    /// A touch screen has no wheel.
    int64_t getWheel() const { return 0; }

private:
    inp::TouchDevice const* _device;
};

} // namespace ui
