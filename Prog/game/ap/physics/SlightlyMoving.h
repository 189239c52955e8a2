#pragma once

#include "game/ap/physics/FixedPos.h"

namespace ap {

/// A `FixedPos` that wobbles around its place, each at a random pace of its own.
class SlightlyMoving final : public FixedPos {
public:
    SlightlyMoving(math::Vector2 const& positionUcs, float lifeTime, float radius);

    ComponentCode getCode() const override { return PP_SLIGHTLY_MOVING; }
    void update(float dt) override;
    math::Vector2 getPos() const override { return _position + _offset; }

private:
    math::Vector2 _offsetAt(float remainingTime) const;

    // The three random ones are drawn in this order.
    float _phase;
    float _frequencyX;
    float _frequencyY;
    float _radius;
    /// Kept, because the position is asked for once for every finger.
    math::Vector2 _offset;
};

} // namespace ap
