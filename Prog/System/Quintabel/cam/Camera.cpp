/*
 * Keeps the world, view, projection and combined matrices consistent after every change. Changes
 * of position go through `_place`, which ends in `_project`; changes of the lens go to `_project`
 * directly. The queries only read the finished matrices.
 */
#include "cam/Camera.h"

#include <algorithm>

namespace cam {

using math::Vector3;

Camera::Camera() : _projection(math::m44Identity) {
    _place(math::vZero, -math::vUnitZ, math::vUnitY);
}

void Camera::setFov(float radians) {
    _fov = radians;
    _project();
}

void Camera::setAspect(float aspect) {
    _aspect = aspect;
    _project();
}

void Camera::setNear(float distance) {
    _near = distance;
    _project();
}

void Camera::setFar(float distance) {
    _far = distance;
    _project();
}

void Camera::setCustomProjection(math::Matrix44 const* projection) {
    // While a custom projection is set, the field of view, aspect and planes are still stored, but
    // show only once null restores the perspective.
    _hasCustomProjection = projection != nullptr;
    if (projection) {
        _projection = *projection;
    }
    _project();
}

void Camera::setOrthographic(float width, float heightOverWidth) {
    // View depth is negative in front of the camera. With planes at 1 and 2000, z = -1 gives
    // 1/1999 - 1/1999 = 0, and z = -2000 gives 2000/1999 - 1/1999 = 1. Moving the planes later
    // doesn't change this matrix.
    setCustomProjection(math::Matrix44{{
        {2 / width, 0, 0, 0},
        {0, 2 / (heightOverWidth * width), 0, 0},
        {0, 0, -1 / (_far - _near), 0},
        {0, 0, _near / (_near - _far), 1},
    }});
}

void Camera::setPosition(Vector3 const& position) {
    _place(position, getBack(), getUp());
}

void Camera::setTransform(math::Matrix43 const& world) {
    _place(world.translation(), world.rows[2], world.rows[1]);
}

void Camera::lookAt(Vector3 const& position, Vector3 const& target, Vector3 const& up) {
    // The target must differ from the position, or there is no direction to normalize.
    _place(position, position - target, up);
}

float Camera::verticalAngle() const {
    return std::atan2(std::tan(_fov), _aspect);
}

Vector3 Camera::project(Vector3 const& point) const {
    Vector3 const seen = math::transformPoint(point, _view);
    math::Vector4 const clip = math::withW(seen, 1) * _projection;
    if (seen.z == 0 || clip.w == 0) {
        return math::vZero;
    }
    return {(clip.x / clip.w + 1) * 0.5f, (1 - clip.y / clip.w) * 0.5f, -seen.z};
}

Vector3 Camera::projectToScreen(Vector3 const& point, float width, float height) const {
    Vector3 const shown = project(point);
    // The distance isn't clamped, so a negative third component still reveals a point behind the
    // camera.
    return {std::clamp(shown.x, 0.0f, 1.0f) * width, std::clamp(shown.y, 0.0f, 1.0f) * height, shown.z};
}

Vector3 Camera::screenToWorldPoint(float x, float y) const {
    return math::transformPoint(_unproject(x, y, 0), _world);
}

Vector3 Camera::screenToRayDirection(float x, float y) const {
    // Two points of the ray serve any projection. The far plane itself would cost precision.
    Vector3 const along = _unproject(x, y, 0.5f) - _unproject(x, y, 0);
    return math::normalized(math::transformDirection(along, _world));
}

// The position comes by value because it may be a reference into `_world`, which is overwritten
// before the view matrix uses it. `back` and `up` are read only before that. They must not be
// parallel, or their cross product is zero.
void Camera::_place(Vector3 position, Vector3 const& back, Vector3 const& up) {
    // Directions rather than a target point, which would lose its precision far from the origin.
    Vector3 const z = math::normalized(back);
    Vector3 const x = math::normalized(math::cross(up, z));
    Vector3 const y = math::cross(z, x);
    _world = {{x, y, z, position}};
    // The inverse of a rotation and a move: the transposed axes, then the position measured along
    // each. With the camera at (0, 0, 5) and `back` along +Z, the origin lands at z = -5, five
    // units in front.
    _view = {{{x.x, y.x, z.x},
              {x.y, y.y, z.y},
              {x.z, y.z, z.z},
              {-math::dot(x, position), -math::dot(y, position), -math::dot(z, position)}}};
    _project();
}

void Camera::_project() {
    if (!_hasCustomProjection) {
        math::perspectiveFov(_projection, _fov, _aspect, _near, _far);
    }
    // Needed for a custom projection too, since the view may have changed.
    _viewProjection = math::mulAffine(_view, _projection);
}

Vector3 Camera::_unproject(float x, float y, float depth) const {
    // Fractions become clip coordinates with y flipped: (0, 0), the top left corner, gives (-1,
    // 1), and (0.5, 0.5) gives (0, 0).
    math::Vector4 const seen = math::Vector4(2 * x - 1, 1 - 2 * y, depth, 1) * math::inverse(_projection);
    return math::xyz(seen) / seen.w;
}

} // namespace cam
