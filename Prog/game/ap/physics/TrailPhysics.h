#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"

namespace ap {

/// After a delay, crosses the screen through a random spot near its centre. Off the screen each update raises
/// "onOutOfScreen"; when nobody listens for that, the point dies.
class TrailPhysics final : public ActionPointPhysicsBase {
public:
    /// On each axis the spot lies between half of `spread` and all of it from the centre.
    TrailPhysics(math::Vector2 const& position, float speed, float acceleration, float delay, float spread);

    /// Sets out at once, at the steady speed that covers the way to the nearer of the two edges ahead in
    /// `flightTime`. Without any time it has left the screen already.
    static ComponentPtr<TrailPhysics> createWithFlightTime(math::Vector2 const& position, float spread,
                                                           float flightTime);

    ComponentCode getCode() const override { return PP_TRAIL; }
    void update(float dt) override;
    math::Vector2 getFinishPos() const override { return _exit; }
    math::Vector2 getStartPos() const override { return _start; }

private:
    math::Vector2 _start;
    math::Vector2 _direction;
    /// Where the path leaves the screen.
    math::Vector2 _exit;
    float _speed;
    float _acceleration;
    float _delay;
    float _elapsed = 0;
};

} // namespace ap
