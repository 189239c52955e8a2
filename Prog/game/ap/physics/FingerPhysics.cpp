#include "game/ap/physics/FingerPhysics.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {
namespace {

// What the latest step and the velocity so far add to the new velocity.
constexpr float stepWeight = 0.2f;
constexpr float historyWeight = 0.8f;

} // namespace

math::Vector2 FingerPhysics::getHeading() const {
    return UCSToScreen(_velocityUcs);
}

void FingerPhysics::update(float) {
    ITouch const* const touch = _point ? _point->getTouch() : nullptr;
    if (!touch || touch->getLastUpdateCount() == _lastTouchCount) {
        return;
    }
    _lastTouchCount = touch->getLastUpdateCount();
    if (touch->getFinger() == inp::noFinger) {
        // The component has been replaced by one that has caught nothing yet.
        return;
    }
    _velocityUcs = touch->getStep() * stepWeight + _velocityUcs * historyWeight;
    _follow(UCSToScreen(touch->getCurTouch()), touch->isTouchUp());
}

} // namespace ap
