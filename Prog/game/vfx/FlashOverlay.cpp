/*
 * Moves a movie to a node's place on the screen on every timer tick.
 */
#include "game/vfx/FlashOverlay.h"

#include "game/ap/screen/ScreenCoordinates.h"
#include "game/gm/FrameEvents.h"
#include "gfx/SceneNode.h"
#include "swf/FlashInstance.h"

namespace vfx {

FlashOverlay::FlashOverlay(swf::FlashInstance* flash, gfx::SceneNode* node) : _flash(flash), _node(node) {
    TimerEvent::instance()->connect(this, &FlashOverlay::update);
}

FlashOverlay::~FlashOverlay() {
    TimerEvent::instance()->disconnect(this, &FlashOverlay::update);
}

void FlashOverlay::update(float) {
    if (_flash && _node) {
        // The node's own origin is projected to the screen, then converted to the coordinates in
        // which movies are placed.
        math::Vector2 const place = ap::screenToUCS(ap::getPosFromNode(*_node.get(), math::vZero));
        _flash->setPosition(place.x, place.y);
    }
}

} // namespace vfx
