/*
 * Flies the free camera by keys and touch. The constructor puts the object into
 * `cam::GameCamera::freeCamera`, and the destructor empties that pointer again. Each update
 * refreshes the key events first and then looks at the toggle; while the camera is active, the
 * held keys fill one `Motion`, the touches add to it, and the sum moves and turns the camera. The
 * move goes in before the turn, which keeps it because it writes back the whole world matrix.
 */
#include "game/camera/ZeroCamera.h"

#include "game/inp/Manager.h"
#include "game/inp/events/EdgeEvents.h"
#include "game/inp/events/KeyEvents.h"
#include "ovs/Settings.h"

namespace camera {
namespace {

using math::Vector3;

constexpr size_t eventCapacity = 100;
constexpr float fastFactor = 5;

/// The steepest view is 85 degrees above or below the horizon.
constexpr float steepestSine = 0.9961947f;
constexpr float steepestCosine = 0.087155804f;
/// A view that is steeper still has no heading to hold on to.
constexpr float verticalSine = 0.999f;

// Read once, at construction; without the setting the speed is 10 units a second.
float readSpeed() {
    constexpr int defaultSpeed = 10;
    int speed = 0;
    return static_cast<float>(ovssReadInt(nullptr, "ZeroSpeed", &speed) ? speed : defaultSpeed);
}

/// Counter-clockwise, seen from the tip of the unit `axis`.
Vector3 rotated(Vector3 const& vector, Vector3 const& axis, float angle) {
    // The part along the axis stays, and only the part at right angles to it turns. A quarter turn
    // of X about Y gives cross(Y, X), which is -Z.
    Vector3 const alongAxis = axis * dot(axis, vector);
    return alongAxis + (vector - alongAxis) * std::cos(angle) + cross(axis, vector) * std::sin(angle);
}

} // namespace

ZeroCamera::ZeroCamera() : _speed(readSpeed()), _events(inp::Manager::instance(), eventCapacity) {
    createInputEvents();
    cam::GameCamera::freeCamera = this;
}

ZeroCamera::~ZeroCamera() {
    cam::GameCamera::freeCamera = nullptr;
}

void ZeroCamera::createInputEvents() {
    // The codes follow the order of the enum, so `_isHeld` finds a key by subtraction: KeyForward,
    // 40, is at index 1.
    int code = KeyToggle;
    for (inp::EVENT*& key : _keys) {
        key = inp::createKeyEvent(_events, code++);
    }
    _toggle = new inp::EVENT_SINGLE_FRONT(&_events, _keys.front());
}

bool ZeroCamera::_isHeld(Key key) const {
    return _keys[key - KeyToggle]->value.x > 0;
}

float ZeroCamera::_either(Key winner, Key loser) const {
    if (_isHeld(winner)) {
        return 1;
    }
    return _isHeld(loser) ? -1 : 0;
}

Motion ZeroCamera::_readKeys(float dt, cam::Camera const& view, float speed) const {
    auto const balance = [this](Key plus, Key minus) {
        return static_cast<float>(_isHeld(plus) - _isHeld(minus));
    };
    Vector3 const direction = view.getBack() * balance(KeyBackward, KeyForward) +
                              view.getRight() * balance(KeyStrafeRight, KeyStrafeLeft) +
                              view.getUp() * balance(KeyRise, KeySink);
    // Keys turn at one radian a second. Right is negative, because positive yaw is
    // counter-clockwise seen from above.
    return {.yaw = -dt * _either(KeyTurnRight, KeyTurnLeft),
            .pitch = dt * _either(KeyLookUp, KeyLookDown),
            .move = direction * (speed * dt)};
}

void ZeroCamera::update(float dt, cam::Camera& game) {
    // Needed while inactive too, or the toggle key could not switch the camera on.
    _events.update(dt);
    if (_toggle->value.x > 0) {
        _isActive = !_isActive;
    }
    if (!_isActive) {
        return;
    }
    float const speed = _isHeld(KeyFast) ? _speed * fastFactor : _speed;
    Motion motion = _readKeys(dt, game, speed);
    _touch.update(motion, dt, game, speed);
    game.setPosition(game.getPosition() + motion.move);
    applyRotation(game, motion.yaw, motion.pitch);
}

void ZeroCamera::applyRotation(cam::Camera& camera, float yaw, float pitch) {
    math::Matrix43 world = camera.getWorldMatrix();
    for (int axis = 0; axis < 3; ++axis) {
        world.rows[axis] = rotated(rotated(world.rows[axis], camera.getRight(), pitch), math::vUnitY, yaw);
    }

    Vector3 const& oldBack = camera.getBack();
    Vector3 const& newBack = world.rows[2];
    Vector3 const heading = math::normalized(Vector3(-oldBack.x, 0, -oldBack.z));
    // The new back vector leans towards the old heading only when the view has tipped over the
    // vertical.
    bool const isTooSteep = dot(heading, newBack) > 0 || std::abs(newBack.y) > steepestSine;
    if (std::abs(oldBack.y) < verticalSine && isTooSteep) {
        auto const upwards = static_cast<float>(math::sign(-oldBack.y));
        Vector3 const forward =
            math::normalized(heading * steepestCosine + math::vUnitY * (upwards * steepestSine));
        world.rows[0] = math::normalized(cross(forward, math::vUnitY));
        world.rows[1] = math::normalized(cross(world.rows[0], forward));
        world.rows[2] = -forward;
    }
    camera.setTransform(world);
}

} // namespace camera
