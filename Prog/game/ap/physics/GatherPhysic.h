#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"
#include "game/ap/physics/NodeAnchor.h"

namespace ap {

/// Homes in on a point of a node within a given time, and then deactivates its point.
class GatherPhysic final : public ActionPointPhysicsBase {
public:
    GatherPhysic(math::Vector2 const& position, gfx::SceneNode const& node, math::Vector3 const& localPoint,
                 float time)
        : ActionPointPhysicsBase(position), _goal(&node, localPoint), _remainingTime(time) {}

    ComponentCode getCode() const override { return PP_GATHER; }
    void update(float dt) override;

private:
    NodeAnchor _goal;
    float _remainingTime;
};

} // namespace ap
