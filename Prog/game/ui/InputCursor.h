#pragma once

#include "game/ui/ISwipeDetector.h"
#include "game/ui/InputCursorLowLevel.h"
#include "game/ui/MovieHit.h"

#include <memory>

namespace ui {

/// What the first touch has done in this frame, and which movie characters it has met. The proxy updates it
/// and the adaptors read it. Positions are viewport pixels, and invalid without a touch. UI thread only.
///
/// Another finger starts afresh, even when it has long been down and only takes the place of one that lifted.
class InputCursor {
public:
    InputCursor();

    void update(uint32_t milliseconds);

    InputCursorLowLevel const& lowLevel() const { return _lowLevel; }
    ISwipeDetector const& swipeDetector() const { return *_swipeDetector; }

    /// Whether it is the same finger as in the last frame.
    bool isFollowing() const { return finger != inp::noFinger && finger == previousFinger; }

    inp::Finger finger = inp::noFinger;
    /// That of the last frame; none if the cursor wasn't updated then, as while input is disabled.
    inp::Finger previousFinger = inp::noFinger;

    math::Vector2 position = InputCursorLowLevel::invalidCursorPosition;
    /// Invalid unless it is following.
    math::Vector2 previousPosition = InputCursorLowLevel::invalidCursorPosition;
    /// In this frame.
    math::Vector2 movement = math::v2Zero;
    /// Of the finger's latest movement, in pixels a second.
    math::Vector2 velocity = math::v2Zero;
    /// As of the last update, whichever finger that was.
    math::Vector2 previousVelocity = math::v2Zero;

    /// Where the finger came down, if that was in this frame. In a slow one it may be elsewhere by now.
    math::Vector2 pressPosition = InputCursorLowLevel::invalidCursorPosition;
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
    void _readFinger();
    void _moveTo(math::Vector2 const& pixel, uint32_t milliseconds);
    void _updatePressTarget();

    InputCursorLowLevel _lowLevel;
    std::unique_ptr<ISwipeDetector> _swipeDetector;
    uint32_t _frameNumber = 0;
    inp::Finger _pressFinger = inp::noFinger;
    int64_t _wheel = 0;
};

} // namespace ui
