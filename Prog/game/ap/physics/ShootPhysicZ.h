#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"
#include "luax/Function.h"

namespace ap {

/// Flies into or out of the screen: steadily through space, between two pixels that lie at two depths. Once
/// its time is over, each update calls its Lua function with the point.
class ShootPhysicZ final : public ActionPointPhysicsBase {
public:
    /// `onArrival` may be empty.
    ShootPhysicZ(math::Vector2 const& start, math::Vector2 const& finish, float time, float startDepth,
                 float finishDepth, luax::Object const& onArrival);

    /// A flight that sets out from the place and depth which `source` has reached.
    static ComponentPtr<ShootPhysicZ> createForRicochet(ShootPhysicZ const& source,
                                                        math::Vector2 const& finish, float time,
                                                        float depthChange, luax::Object const& onArrival);

    ComponentCode getCode() const override { return PP_SHOOT_Z; }
    void update(float dt) override;
    math::Vector2 getSpeed() const override { return _finish - _start; }
    math::Vector2 getFinishPos() const override { return _finish; }
    math::Vector2 getStartPos() const override { return _start; }
    float getDistance() const override { return math::distance(_start, _position); }
    void releaseScriptValues() override { _onArrival.reset(); }

private:
    void _advance(float dt);
    /// From 0 to 1.
    float _progress() const { return _totalTime != 0 ? 1 - _remainingTime / _totalTime : 1; }
    float _depth() const { return _startDepth * (1 - _progress()) + _finishDepth * _progress(); }

    math::Vector2 _start;
    math::Vector2 _finish;
    float _remainingTime;
    float _totalTime;
    float _startDepth;
    float _finishDepth;
    luax::Function _onArrival;
};

} // namespace ap
