/*
 * Judges a swipe when the cursor stops following a touch, by how far its last position lies from
 * its start. While nothing is followed, the start moves along with the cursor.
 */
#include "game/ui/SwipeDetectorTouchBased.h"

#include "game/ui/InputCursor.h"

namespace ui {
namespace {

// In fractions of the screen.
constexpr double minTravel = 0.3;
constexpr double maxDrift = 0.1;

// A travel of (0.5, 0.05) gives 1 for x and 0 for y. Since the drift limit is below the travel
// limit, at most one axis can report.
int swipeDirection(float along, float across) {
    if (std::abs(along) > minTravel && std::abs(across) < maxDrift) {
        return along > 0 ? 1 : -1;
    }
    return 0;
}

} // namespace

void SwipeDetectorTouchBased::update(uint32_t, InputCursor const& cursor) {
    _directionX = 0;
    _directionY = 0;
    math::Vector2 const position = cursor.lowLevel().getPosition();
    if (!cursor.isFollowing()) {
        if (cursor.previousFinger != inp::noFinger) {
            math::Vector2 const travel = _last - _start;
            _directionX = swipeDirection(travel.x, travel.y);
            _directionY = swipeDirection(travel.y, travel.x);
        }
        _start = position;
    }
    _last = position;
}

} // namespace ui
