/*
 * Remembers the last pixel it projected, to have an answer when there is no node to ask.
 */
#include "game/ap/physics/NodeAnchor.h"

#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {

NodeAnchor::NodeAnchor(gfx::SceneNode const* node, math::Vector3 const& point)
    : _node(node), _localPoint(point), _pixel(point.x, point.y) {
    // Until this runs, `_pixel` holds raw coordinates, which are no pixel when there is a node.
    locate();
}

math::Vector2 NodeAnchor::locate() {
    if (gfx::SceneNode const* const node = _node.get()) {
        _pixel = getPosFromNode(*node, _localPoint);
    }
    return _pixel;
}

} // namespace ap
