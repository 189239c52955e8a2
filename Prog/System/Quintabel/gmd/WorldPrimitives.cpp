/*
 * Draws the wire shapes that stand in the world. Each `draw` gathers vertices in a `Wire` on the
 * stack, in the primitive's own colour, and passes them on at once with the camera's view
 * projection, so the camera must not be null. Whether the wire is drawn as a strip or as a list
 * has to match the way the shape was added.
 */
#include "gmd/WorldPrimitives.h"

#include "cam/Camera.h"
#include "gmd/WorldShapes.h"

namespace gmd {

void Line3d::draw(cam::Camera* camera) {
    Wire wire(_color);
    wire.add({_from, _to});
    wire.drawList(camera->getViewProjection(), _isOnTop);
}

void Sphere::draw(cam::Camera* camera) {
    Wire wire(_color);
    addEllipsoidStrip(wire, _point, {_size, _size, _size});
    wire.drawStrip(camera->getViewProjection(), _isOnTop);
}

void Ellipsoid::draw(cam::Camera* camera) {
    Wire wire(_color);
    addEllipsoidStrip(wire, centre(), halfExtents());
    wire.drawStrip(camera->getViewProjection(), _isOnTop);
}

void Box::draw(cam::Camera* camera) {
    Wire wire(_color);
    addBoxLines(wire, math::translationMatrix(centre()), halfExtents());
    wire.drawList(camera->getViewProjection(), _isOnTop);
}

void Cube::draw(cam::Camera* camera) {
    Wire wire(_color);
    addBoxLines(wire, _transform, {_size, _size, _size});
    wire.drawList(camera->getViewProjection(), _isOnTop);
}

void Axes::draw(cam::Camera* camera) {
    constexpr gfx::Argb tipColors[] = {0xFFFF0000, 0xFF00FF00, 0xFF0000FF};
    constexpr math::Vector3 cubeShare(0.1f, 0.1f, 0.1f);

    Wire wire(_color);
    // The cube gets a tenth of the size as half an edge: with size 2 its edges are 0.4 long, and
    // the axes 2.
    addBoxLines(wire, _transform, cubeShare * _size);
    for (size_t axis = 0; axis < std::size(tipColors); ++axis) {
        wire.add(_transform.translation());
        // The rows aren't normalized here, so a scaled transform stretches the axes too.
        wire.add(_transform.translation() + _transform.rows[axis] * _size, tipColors[axis]);
    }
    wire.drawList(camera->getViewProjection(), _isOnTop);
}

void Cylinder::draw(cam::Camera* camera) {
    Wire wire(_color);
    addCylinderStrip(wire, _point, _size, _height);
    wire.drawStrip(camera->getViewProjection(), _isOnTop);
}

void Cone::draw(cam::Camera* camera) {
    Wire wire(_color);
    addConeStrip(wire, _point, _size, _height);
    wire.drawStrip(camera->getViewProjection(), _isOnTop);
}

void Capsule::draw(cam::Camera* camera) {
    Wire wire(_color);
    addCapsuleLines(wire, _from, _to, _size);
    wire.drawList(camera->getViewProjection(), _isOnTop);
}

} // namespace gmd
