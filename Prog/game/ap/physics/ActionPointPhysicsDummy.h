#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"
#include "game/ap/physics/NodeAnchor.h"

namespace ap {

/// Sits on a point of a node or, without a node, on a pixel.
class ActionPointPhysicsDummy final : public ActionPointPhysicsBase {
public:
    /// `swapsEnds` turns the nominal path round, and with it a drawing that faces along it.
    ActionPointPhysicsDummy(gfx::SceneNode const* node, math::Vector3 const& point, bool swapsEnds)
        : ActionPointPhysicsBase(math::v2Zero), _anchor(node, point), _swapsEnds(swapsEnds) {
        _position = _anchor.locate();
    }

    ComponentCode getCode() const override { return PP_DUMMY; }
    void update(float) override { _position = _anchor.locate(); }
    math::Vector2 getFinishPos() const override { return _swapsEnds ? _position : _position + nominalPath; }
    math::Vector2 getStartPos() const override { return _swapsEnds ? _position + nominalPath : _position; }

private:
    NodeAnchor _anchor;
    bool _swapsEnds;
};

} // namespace ap
