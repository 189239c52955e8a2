#include "game/ap/physics/ShurikenAttackPhysics.h"

#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {
namespace {

/// As a fraction of the screen's width.
constexpr float successfulPull = 0.1f;

/// A release above this speed succeeds. No finger reaches it, and the game is balanced on that.
constexpr float successfulReleaseSpeedUcs = 20;

} // namespace

ShurikenAttackPhysics::ShurikenAttackPhysics(math::Vector2 const& fingerUcs, math::Vector2 const& origin,
                                             math::Vector2 const& velocityUcs)
    : FingerPhysics(UCSToScreen(fingerUcs), velocityUcs), _origin(origin) {}

void ShurikenAttackPhysics::_follow(math::Vector2 const& finger, bool isLifted) {
    _position = finger;
    bool const succeeds = isLifted ? math::length(getSpeed()) > successfulReleaseSpeedUcs
                                   : math::distance(_origin, _position) > successfulPull * viewportSize().x;
    if (succeeds) {
        _raise("onShootSuccess");
    } else if (isLifted) {
        _position = _origin;
        _raise("onShootFailed");
    }
}

} // namespace ap
