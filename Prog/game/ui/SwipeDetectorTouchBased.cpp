#include "game/ui/SwipeDetectorTouchBased.h"

#include "game/ui/InputCursorLowLevel.h"

namespace ui {
namespace {

// In fractions of the screen.
constexpr double minTravel = 0.3;
constexpr double maxDrift = 0.1;

int swipeDirection(float along, float across) {
    if (std::abs(along) > minTravel && std::abs(across) < maxDrift) {
        return along > 0 ? 1 : -1;
    }
    return 0;
}

} // namespace

void SwipeDetectorTouchBased::update(uint32_t, InputCursorLowLevel const& cursor) {
    _directionX = 0;
    _directionY = 0;
    if (cursor.isActive()) {
        math::Vector2 const position = cursor.getPosition();
        _track = Track{_track ? _track->start : position, position};
    } else if (_track) {
        math::Vector2 const travel = _track->last - _track->start;
        _directionX = swipeDirection(travel.x, travel.y);
        _directionY = swipeDirection(travel.y, travel.x);
        _track.reset();
    }
}

} // namespace ui
