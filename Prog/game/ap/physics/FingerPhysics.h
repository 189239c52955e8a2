#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"

namespace ap {

class ITouch;

/// Base of the physics that the finger caught by the point's touch component drives. It moves at the touch
/// device's pace, whatever the frame's time.
class FingerPhysics : public ActionPointPhysicsBase {
public:
    void update(float dt) final;

    /// The finger's smoothed step, in UCS.
    math::Vector2 getSpeed() const final { return _velocityUcs; }
    math::Vector2 getHeading() const final;
    math::Vector2 getFinishPos() const final { return _position; }
    math::Vector2 getStartPos() const final { return _position - nominalPath; }

protected:
    FingerPhysics(math::Vector2 const& position, math::Vector2 const& velocityUcs)
        : ActionPointPhysicsBase(position), _velocityUcs(velocityUcs) {}

    /// Called whenever there is news of the finger, which is at this pixel.
    virtual void _follow(math::Vector2 const& finger, bool isLifted) = 0;

private:
    math::Vector2 _velocityUcs;
    int32_t _lastTouchCount = -1;
};

} // namespace ap
