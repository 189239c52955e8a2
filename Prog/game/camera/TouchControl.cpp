/*
 * Turns touches into changes of the camera's place and angles, which it adds up in `motion`. An
 * update first offers the touches to the zones, each held by one finger until it lifts. Then the
 * held zones act, and last comes a part of the turn left over from a tap. A finger without a zone
 * drags the view. Taps also cast rays, and the pivot that the top right stick orbits lies where
 * two of them come closest.
 */
#include "game/camera/TouchControl.h"

#include "debug/Renderer.h"

#include <algorithm>

namespace camera {
namespace {

using math::Vector2;
using math::Vector3;

// Places and sizes on the screen are fractions of it.
constexpr float middle = 0.5f;
constexpr float leftEdgeEnd = 0.05f;
constexpr float rightEdgeStart = 0.95f;
constexpr float topEdgeEnd = 0.1f;
constexpr float bottomEdgeStart = 0.9f;

// How strongly each control answers its deflection.
constexpr float dollyBarGain = 50;
constexpr float strafeBarGain = 200;
constexpr float liftBarGain = 100;
constexpr Vector2 moveStickGain(300, 200);
constexpr float turnStickGain = 30;

constexpr float longestTapSeconds = 0.2f;
/// The share of a tap's remaining turn that is made in a second.
constexpr float tapTurnRate = 9;
/// 81 degrees.
constexpr float steepestOrbit = 1.4137167f;

constexpr uint32_t zoneColor = 0xFFFFFFFF;
constexpr uint32_t pivotColor = 0x8800FFFF;

struct Marker {
    void draw(Vector2 const& centre, uint32_t color) const {
        debug::Renderer::addCircle2D(debug::Renderer::instance(), centre, radius, color, segments);
    }

    float radius;
    int segments;
};

constexpr Marker barKnob{0.1f, 40};
constexpr Marker stickBase{0.25f, 50};
constexpr Marker stickKnob{0.1f, 20};
constexpr Marker pivotMarker{0.05f, 20};

} // namespace

// Squares each part but keeps its sign, so short drags are fine and long ones fast: 0.1 gives
// 0.01, and -0.2 gives -0.04.
Vector2 TouchControl::Zone::deflection() const {
    Vector2 const drag = current - start;
    return drag * Vector2(std::abs(drag.x), std::abs(drag.y));
}

void TouchControl::update(Motion& motion, float dt, cam::Camera const& view, float speed) {
    inp::TouchDevice const* const device = inp::findTouchDevice();
    if (!device) {
        return;
    }
    for (Touch const& touch : device->getTouches()) {
        _readTouch(motion, touch, view);
    }
    // Comes after the reading, so a zone claimed just now acts in the same update.
    for (int index = 0; index < PlaceCount; ++index) {
        Zone& zone = _zones[index];
        if (Touch const* const touch = device->findFinger(zone.finger)) {
            zone.current = touch->position();
            _drawZone(Place(index));
            _applyZone(motion, Place(index), dt, view, speed);
        } else {
            // The finger is gone, which frees the zone for another.
            zone.finger = inp::noFinger;
        }
    }
    if (_canOrbit()) {
        _drawPivot(view);
    }
    // Needs no touch, since a tap's turn goes on after the finger has left.
    _applyPendingTurn(motion, dt);
}

void TouchControl::_readTouch(Motion& motion, Touch const& touch, cam::Camera const& view) {
    // The turn is measured from the middle: a tap at 0.75 of the width sets a yaw of minus half
    // the field of view. A new tap replaces what is left of the last turn.
    if (!touch.isDown() && touch.heldTime < longestTapSeconds) {
        _pendingYaw = view.getFov() * (middle - touch.x) * 2;
        _pendingPitch = view.verticalAngle() * (middle - touch.y) * 2;
        addPickRay(view, touch.x, touch.y);
    }
    if (!_claim(touch)) {
        // A drag across the whole width turns by the whole field of view. A drag to the right has
        // the opposite sign to a tap on the right.
        motion.yaw += view.getFov() * (touch.x - touch.prevX);
        motion.pitch += view.verticalAngle() * (touch.y - touch.prevY);
    }
}

bool TouchControl::_claim(Touch const& touch) {
    // A finger keeps its zone wherever it moves.
    if (std::ranges::any_of(_zones, [&](Zone const& zone) { return zone.finger == touch.finger; })) {
        return true;
    }
    float const x = touch.x;
    float const y = touch.y;
    // The order decides, with the edges before the quarters that they overlap. At (0.01, 0.01) a
    // first finger gets the left edge, a second the top edge and a third the top left quarter.
    std::pair<Place, bool> const offers[] = {
        {LeftEdge, x < leftEdgeEnd},
        {RightEdge, x > rightEdgeStart},
        {TopEdge, y < topEdgeEnd},
        {BottomEdge, y > bottomEdgeStart},
        {TopLeft, x < middle && y < middle},
        {BottomLeft, x < middle && y > middle},
        {TopRight, x > middle && y < middle && _canOrbit()},
        {BottomRight, x > middle && y > middle},
    };
    for (auto const& [place, isInside] : offers) {
        if (isInside && !_zones[place].finger) {
            // Start and current place are equal at first, so the deflection begins at zero.
            _zones[place] = {touch.finger, touch.position(), touch.position()};
            return true;
        }
    }
    // The touch is offered the zones again in the next update, and may then get one that has
    // become free.
    return false;
}

void TouchControl::_applyZone(Motion& motion, Place place, float dt, cam::Camera const& view,
                              float speed) const {
    Vector2 const deflection = _zones[place].deflection();
    // Moves scale with the speed, while the turns below use the bare deflection. On the left edge
    // a drag of 0.1 gives 0.01 * 50, half the speed.
    Vector2 const push = deflection * (speed * dt);
    Vector2 const stick = push * moveStickGain;
    switch (place) {
    case LeftEdge:
        // The screen's y grows downwards, so dragging down moves the camera back.
        motion.move += view.getBack() * (dollyBarGain * push.y);
        break;
    case TopEdge:
    case BottomEdge:
        motion.move += view.getRight() * (strafeBarGain * push.x);
        break;
    case RightEdge:
        motion.move -= view.getUp() * (liftBarGain * push.y);
        break;
    case TopLeft:
        motion.move += view.getRight() * stick.x - view.getUp() * stick.y;
        break;
    case BottomLeft:
        motion.move += view.getRight() * stick.x + view.getBack() * stick.y;
        break;
    case TopRight:
        _orbit(motion, deflection, dt, view);
        break;
    default:
        // A drag of 0.2 turns by 0.04 * 30 = 1.2 radians a second.
        motion.yaw -= turnStickGain * deflection.x * dt;
        motion.pitch -= turnStickGain * deflection.y * dt;
    }
}

void TouchControl::_orbit(Motion& motion, Vector2 const& deflection, float dt,
                          cam::Camera const& view) const {
    Vector3 const arm = view.getPosition() - _pivot;
    float const radius = length(arm);
    // This and the next are tangents, at the camera, of the sphere around the pivot.
    Vector3 const sideways = normalized(cross(math::vUnitY, arm));
    Vector3 const upwards = normalized(cross(arm, sideways));
    // The factor `radius` makes the angle of a step the same at any distance from the pivot.
    Vector3 const step = (sideways * deflection.x - upwards * deflection.y) * (turnStickGain * radius * dt);
    Vector3 const from = normalized(arm);
    Vector3 const to = normalized(arm + step);

    // Written so that an arm of no length, or one that is not finite, fails the test too.
    bool const staysOnItsSide = from.x * to.x + from.z * to.z > 0;
    // A step across the pole, or one that ends too near it, is dropped whole, and the camera stays
    // where it is.
    if (!(staysOnItsSide && std::abs(std::asin(to.y)) < steepestOrbit)) {
        return;
    }
    // The angles change as the arm's direction does, so the camera goes on facing the pivot. A
    // level step of 0.1 radians from +z towards +x adds 0.1 to the yaw.
    motion.yaw += std::atan2(from.z, from.x) - std::atan2(to.z, to.x);
    // Rounding can take `from.y` just past 1, where the arcsine is NaN. `to.y` has passed the test
    // above.
    motion.pitch += std::asin(std::clamp(from.y, -1.0f, 1.0f)) - std::asin(to.y);
    // The straight step leaves the sphere, and `to * radius` brings the place back onto it.
    motion.move += to * radius - arm;
}

void TouchControl::_applyPendingTurn(Motion& motion, float dt) {
    // At 60 updates a second each makes 9 / 60 = 0.15 of what remains: of a turn of 1, first 0.15,
    // then 0.1275.
    float const yaw = _pendingYaw * dt * tapTurnRate;
    float const pitch = _pendingPitch * dt * tapTurnRate;
    motion.yaw += yaw;
    motion.pitch += pitch;
    _pendingYaw -= yaw;
    _pendingPitch -= pitch;
}

void TouchControl::addPickRay(cam::Camera const& view, float x, float y) {
    Vector3 const origin = view.screenToWorldPoint(x, y);
    Vector3 const direction = view.screenToRayDirection(x, y);
    Vector3 const normal = cross(direction, _rayDirection);
    // Parallel rays have no single closest pair of points, so the pivot stays as it was.
    if (_rayCount > 0 && lengthSquared(normal) > 0) {
        // How far along each ray it comes closest to the other.
        Vector3 const lever = cross(origin - _rayOrigin, normal) / lengthSquared(normal);
        // With the old ray from (0, 0, 0) along x and the new one from (2, -3, 0) along y, these
        // come to 2 and 3, and the pivot to (2, 0, 0).
        float const alongOld = dot(lever, direction);
        float const alongNew = dot(lever, _rayDirection);
        // A closest point behind either origin is no use as a pivot, and the earlier one is kept.
        if (alongOld > 0 && alongNew > 0) {
            _pivot = (_rayOrigin + _rayDirection * alongOld + origin + direction * alongNew) * 0.5f;
        }
    }
    // Stored whether or not a pivot was found, so the next ray is paired with this one.
    _rayOrigin = origin;
    _rayDirection = direction;
    _rayCount = std::min(_rayCount + 1, raysForPivot);
}

void TouchControl::_drawZone(Place place) const {
    debug::Renderer* const renderer = debug::Renderer::instance();
    Zone const& zone = _zones[place];
    // The line runs the way that the bar answers to, across for `push.x` and upright for `push.y`.
    if (place == TopEdge || place == BottomEdge) {
        debug::Renderer::addLine2D(renderer, {0, zone.start.y}, {1, zone.start.y}, zoneColor);
        barKnob.draw(zone.current, zoneColor);
    } else if (place == LeftEdge || place == RightEdge) {
        debug::Renderer::addLine2D(renderer, {zone.start.x, 0}, {zone.start.x, 1}, zoneColor);
        barKnob.draw(zone.current, zoneColor);
    } else {
        stickBase.draw(zone.start, zoneColor);
        stickKnob.draw(zone.current, zoneColor);
    }
}

void TouchControl::_drawPivot(cam::Camera const& view) const {
    // A screen of 1 by 1 gives the fractions that the marker takes.
    Vector3 const onScreen = view.projectToScreen(_pivot, 1, 1);
    pivotMarker.draw({onScreen.x, onScreen.y}, pivotColor);
}

} // namespace camera
