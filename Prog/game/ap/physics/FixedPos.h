#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"

namespace ap {

/// Stands still. From the update after the one that uses up its lifetime, each raises "onFixedTimeout".
class FixedPos : public ActionPointPhysicsBase {
public:
    FixedPos(math::Vector2 const& positionUcs, float lifeTime);

    ComponentCode getCode() const override { return PP_FIXED; }
    void update(float dt) override;

protected:
    /// Goes on falling below 0.
    float _remainingTime;
};

} // namespace ap
