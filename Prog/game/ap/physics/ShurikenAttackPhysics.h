#pragma once

#include "game/ap/physics/FingerPhysics.h"

namespace ap {

/// A throwing star under a finger. It raises "onShootSuccess" while it is pulled far enough from its origin.
/// Let go, it jumps back there and raises "onShootFailed".
class ShurikenAttackPhysics final : public FingerPhysics {
public:
    ShurikenAttackPhysics(math::Vector2 const& fingerUcs, math::Vector2 const& origin,
                          math::Vector2 const& velocityUcs);

    ComponentCode getCode() const override { return PP_SHURIKEN_ATTACK; }

private:
    void _follow(math::Vector2 const& finger, bool isLifted) override;

    math::Vector2 _origin;
};

} // namespace ap
