#pragma once

#include "game/ui/ISwipeDetector.h"
#include "game/ui/InputCursorLowLevel.h"
#include "game/ui/MovieHit.h"

#include <memory>

namespace ui {

/// What the first touch has done in this frame, and which movie characters it has met. The proxy updates it
/// and the adaptors read it. Positions are viewport pixels, and invalid without a touch. UI thread only.
class InputCursor {
public:
    InputCursor();

    void update(uint32_t milliseconds);

    InputCursorLowLevel const& lowLevel() const { return _lowLevel; }
    ISwipeDetector const& swipeDetector() const { return *_swipeDetector; }

    math::Vector2 position = InputCursorLowLevel::invalidCursorPosition;
    math::Vector2 previousPosition = InputCursorLowLevel::invalidCursorPosition;
    /// Of the touch's latest movement, in pixels a second. It outlasts the touch.
    math::Vector2 velocity = math::v2Zero;
    /// The movement in this frame, while there is a press target.
    math::Vector2 dragDelta = math::v2Zero;

    bool moved = false;
    bool pressed = false;
    bool released = false;
    bool wheelUp = false;
    bool wheelDown = false;

    /// What lies under the cursor.
    MovieHit hit;
    MovieHit previousHit;
    /// What lay there at the press, until the release.
    MovieHit pressTarget;
    MovieHit previousPressTarget;

private:
    void _moveTo(math::Vector2 const& pixel, uint32_t milliseconds);
    void _updatePressTarget(bool wasReleased);

    InputCursorLowLevel _lowLevel;
    std::unique_ptr<ISwipeDetector> _swipeDetector;
    int64_t _wheel = 0;
};

} // namespace ui
