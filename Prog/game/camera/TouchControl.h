#pragma once

#include "cam/Camera.h"
#include "game/inp/TouchDevice.h"

#include <array>

namespace camera {

/// What one update does to the view: turns in radians, and a change of position.
struct Motion {
    float yaw = 0;
    float pitch = 0;
    math::Vector3 move = math::vZero;
};

/// Flies the free camera by touch. A finger that lands in a free zone works it as a bar or a stick until it
/// lifts, and any other finger turns the view. A tap turns towards its point; the rays of two taps from
/// different places cross in the pivot, around which one zone orbits.
class TouchControl {
public:
    /// Adds this frame's touches to `motion`. `speed` is in units a second.
    void update(Motion& motion, float dt, cam::Camera const& view, float speed);

    /// Takes the ray through a point of the screen, and moves the pivot to where it meets the previous one.
    void addPickRay(cam::Camera const& view, float x, float y);

    math::Vector3 const& pivot() const { return _pivot; }

private:
    using Touch = inp::TouchDevice::TouchRecord;

    enum Place {
        LeftEdge,
        TopEdge,
        RightEdge,
        BottomEdge,
        TopLeft,
        TopRight,
        BottomLeft,
        BottomRight,
        PlaceCount
    };

    struct Zone {
        /// Squared, with its sign, so that small drags give fine control.
        math::Vector2 deflection() const;

        /// That which works it.
        inp::Finger finger = inp::noFinger;
        math::Vector2 start = math::v2Zero;
        math::Vector2 current = math::v2Zero;
    };

    static constexpr int raysForPivot = 2;

    bool _canOrbit() const { return _rayCount == raysForPivot; }
    /// Whether a zone has the touch, or takes it now.
    bool _claim(Touch const& touch);
    void _readTouch(Motion& motion, Touch const& touch, cam::Camera const& view);
    void _applyZone(Motion& motion, Place place, float dt, cam::Camera const& view, float speed) const;
    void _orbit(Motion& motion, math::Vector2 const& deflection, float dt, cam::Camera const& view) const;
    void _applyPendingTurn(Motion& motion, float dt);
    void _drawZone(Place place) const;
    void _drawPivot(cam::Camera const& view) const;

    std::array<Zone, PlaceCount> _zones;
    /// What is left of the turn towards the latest tap.
    float _pendingYaw = 0;
    float _pendingPitch = 0;
    int _rayCount = 0;
    math::Vector3 _rayOrigin = math::vZero;
    math::Vector3 _rayDirection = math::vZero;
    math::Vector3 _pivot = math::vZero;
};

} // namespace camera
