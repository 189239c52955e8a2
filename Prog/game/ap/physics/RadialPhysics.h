#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"
#include "game/ap/physics/NodeAnchor.h"

namespace ap {

/// Flies straight away from a centre, ever faster. It sets out from wherever its node is at the first update.
class RadialPhysics final : public ActionPointPhysicsBase {
public:
    RadialPhysics(math::Vector2 const& centre, float startSpeed, float acceleration,
                  gfx::SceneNode const& node, math::Vector3 const& localPoint);

    ComponentCode getCode() const override { return PP_RADIAL; }
    void update(float dt) override;

private:
    math::Vector2 _centre;
    NodeAnchor _start;
    float _speed;
    float _acceleration;
    bool _hasSetOut = false;
};

} // namespace ap
