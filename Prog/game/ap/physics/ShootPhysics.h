#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"

namespace ap {

/// Flies straight at a steady speed, and kills its point when it leaves the screen.
class ShootPhysics : public ActionPointPhysicsBase {
public:
    /// `direction` may have any length; with none the shot stays where it is.
    ShootPhysics(math::Vector2 const& direction, math::Vector2 const& position, float speed);

    ComponentCode getCode() const override { return PP_SHOOT; }
    void update(float dt) override;

    /// In pixels a second.
    math::Vector2 getSpeed() const final { return _velocity; }
    /// A shot's path runs backwards, from the farthest that it has got. Drawings and scripts rely on that.
    math::Vector2 getFinishPos() const final { return _start; }
    math::Vector2 getStartPos() const final { return _farthest; }
    float getDistance() const final { return _travelled; }

protected:
    /// Adds the step from `previous` to the path and to the distance.
    void _recordStep(math::Vector2 const& previous);

private:
    math::Vector2 _velocity;
    math::Vector2 _start;
    math::Vector2 _farthest;
    float _travelled = 0;
};

} // namespace ap
