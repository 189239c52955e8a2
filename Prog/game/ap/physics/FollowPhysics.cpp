#include "game/ap/physics/FollowPhysics.h"

#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {
namespace {

/// A last step of up to this many pixels counts as rest.
constexpr float restingStep = 1;

} // namespace

FollowPhysics::FollowPhysics(math::Vector2 const& fingerUcs, math::Vector2 const& positionUcs,
                             math::Vector2 const& velocityUcs)
    : FingerPhysics(UCSToScreen((fingerUcs + positionUcs) * 0.5f), velocityUcs) {}

void FollowPhysics::_follow(math::Vector2 const& finger, bool isLifted) {
    math::Vector2 const previous = _position;
    _position = (finger + previous) * 0.5f;
    if (isLifted) {
        _raise("onTouchUp", luax::Object(math::distance(_position, previous) > restingStep));
    }
}

} // namespace ap
