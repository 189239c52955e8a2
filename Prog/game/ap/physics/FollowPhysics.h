#pragma once

#include "game/ap/physics/FingerPhysics.h"

namespace ap {

/// A dragged point: it halves its distance to the finger at each step. When the finger lifts, it raises
/// "onTouchUp" with whether it was still moving.
class FollowPhysics final : public FingerPhysics {
public:
    FollowPhysics(math::Vector2 const& fingerUcs, math::Vector2 const& positionUcs,
                  math::Vector2 const& velocityUcs);

    ComponentCode getCode() const override { return PP_FOLLOW; }

private:
    void _follow(math::Vector2 const& finger, bool isLifted) override;
};

} // namespace ap
