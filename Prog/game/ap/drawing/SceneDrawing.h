#pragma once

#include "game/ap/drawing/DepthPath.h"
#include "game/ap/drawing/IDrawing.h"

namespace gfx {
class SceneNode;
}

namespace ap::drawing {

/// Base of the drawings that only place something in the 3D scene, for its own manager to draw.
class SceneDrawing : public IDrawing {
public:
    /// The depths at the two ends of the flight, and the scale at each of them.
    struct Placement {
        DepthPath path;
        float startScale;
        float endScale;
    };

    ComponentCode getCode() const final { return PD_IN_SCENE; }

protected:
    enum class Facing { Ahead, Back };

    explicit SceneDrawing(Placement const& placement) : _placement(placement) {}

    /// Puts the node where the game camera sees the point, with its y axis along the flight.
    void _place(gfx::SceneNode& node, Facing facing) const;

    Placement const _placement;
};

} // namespace ap::drawing
