#pragma once

#include "math/Matrix.h"

namespace cam {

/// A point of view and its projection, as a plain value. Every setter rebuilds the matrices.
///
/// The camera looks along the negated third axis of its world matrix. Projections give depths from 0 at the
/// near plane to 1 at the far one.
class Camera {
public:
    /// At the origin, looking along +Z with +Y up.
    Camera();

    /// The vertical field of view, in radians.
    void setFov(float radians);
    /// Width over height.
    void setAspect(float aspect);
    void setNear(float distance);
    void setFar(float distance);

    /// Replaces the perspective projection; null brings it back.
    void setCustomProjection(math::Matrix44 const* projection);
    void setCustomProjection(math::Matrix44 const& projection) { setCustomProjection(&projection); }

    /// A custom projection that shows `width` units across, between the planes as they are now.
    void setOrthographic(float width, float heightOverWidth);

    /// Keeps the orientation.
    void setPosition(math::Vector3 const& position);
    /// Takes the position, the look direction and the up axis from a world matrix, whose scale is ignored.
    void setTransform(math::Matrix43 const& world);
    void lookAt(math::Vector3 const& position, math::Vector3 const& target, math::Vector3 const& up);

    float getFov() const { return _fov; }
    float getAspect() const { return _aspect; }
    float getNear() const { return _near; }
    float getFar() const { return _far; }
    bool hasCustomProjection() const { return _hasCustomProjection; }
    float verticalAngle() const;

    math::Vector3 const& getRight() const { return _world.rows[0]; }
    math::Vector3 const& getUp() const { return _world.rows[1]; }
    math::Vector3 const& getBack() const { return _world.rows[2]; }
    math::Vector3 const& getPosition() const { return _world.translation(); }

    math::Matrix43 const& getWorldMatrix() const { return _world; }
    math::Matrix43 const& getViewMatrix() const { return _view; }
    math::Matrix44 const& getProjection() const { return _projection; }
    math::Matrix44 const& getViewProjection() const { return _viewProjection; }

    /// Where a world point shows, in fractions of the viewport with y downwards, and its distance in front of
    /// the camera. A point in the camera's own plane gives the zero vector.
    math::Vector3 project(math::Vector3 const& point) const;
    /// The same in pixels, clamped to the viewport.
    math::Vector3 projectToScreen(math::Vector3 const& point, float width, float height) const;

    /// The point of the near plane behind a screen position, given in fractions with y downwards.
    math::Vector3 screenToWorldPoint(float x, float y) const;
    /// The unit direction of the view ray through such a position.
    math::Vector3 screenToRayDirection(float x, float y) const;

private:
    void _place(math::Vector3 position, math::Vector3 const& back, math::Vector3 const& up);
    void _project();
    /// Into view space.
    math::Vector3 _unproject(float x, float y, float depth) const;

    float _fov = math::pi / 4;
    float _aspect = 4.0f / 3;
    float _near = 1;
    float _far = 2000;
    bool _hasCustomProjection = false;
    math::Matrix43 _world;
    math::Matrix43 _view;
    math::Matrix44 _projection;
    math::Matrix44 _viewProjection;
};

} // namespace cam
