#pragma once

#include "cstl/WeakHandle.h"
#include "math/Vector.h"

namespace gfx {
class SceneNode;
}

namespace ap {

/// The pixel at which the game camera shows a point of a scene node. Once the node has been destroyed, the
/// anchor stays where it was seen last.
class NodeAnchor {
public:
    /// Without a node, `point` is the pixel itself.
    NodeAnchor(gfx::SceneNode const* node, math::Vector3 const& point);

    /// Projects the point anew.
    math::Vector2 locate();

private:
    cstl::WeakPtr<gfx::SceneNode const> _node;
    math::Vector3 _localPoint;
    math::Vector2 _pixel;
};

} // namespace ap
