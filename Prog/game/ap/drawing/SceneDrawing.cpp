/*
 * Turns, scales and moves a scene node to match the depth that the point's flight has reached,
 * working in the camera's space and converting to world space.
 */
#include "game/ap/drawing/SceneDrawing.h"

#include "game/ap/ActionPoint.h"
#include "game/cam/GameCamera.h"
#include "gfx/SceneNode.h"

namespace ap::drawing {

void SceneDrawing::_place(gfx::SceneNode& node, Facing facing) const {
    cam::Camera const& camera = *cam::GameCamera::instance()->getCamera();
    FlightPath const flight = _point->getFlightPath();
    DepthPath const& path = _placement.path;

    math::Vector3 const heading =
        math::transformDirection(path.travelDirection(flight, camera), camera.getWorldMatrix());
    // The turn has to come first, because the matrix set below is built from the rows that it
    // leaves.
    node.orientYBy(facing == Facing::Ahead ? heading : -heading, math::vUnitY);

    // With scales of 1 and 3, a ramp of 0.5 gives 2.
    float const scale =
        math::lerp(_placement.startScale, _placement.endScale, path.rampAt(path.currentDepth(flight)));
    math::Matrix43 const& turned = node.getLocalMatrix();
    math::Vector3 const position =
        math::transformPoint(path.viewPositionAt(flight, flight.position, camera), camera.getWorldMatrix());
    node.setLocalMatrix({{turned.rows[0] * scale, turned.rows[1] * scale, turned.rows[2] * scale, position}});
    node.forceUpdateWorldMatrix();
}

} // namespace ap::drawing
