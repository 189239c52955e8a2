/*
 * Adds to a fixed place an offset of one sine for each axis, computed from the remaining time. The
 * offset is stored at construction and again at each update, so reads in between agree.
 */
#include "game/ap/physics/SlightlyMoving.h"

#include "math/RandGen.h"

namespace ap {
namespace {

/// In radians a second.
float drawFrequency() {
    constexpr float slowest = 0.5f;
    constexpr float fastest = 3;
    return math::RandGen::getGlobal().getFloatInRange(slowest, fastest);
}

} // namespace

// `_offset` must stay declared last, because `_offsetAt` reads the phase, the frequencies and the
// radius while the members are being initialized.
SlightlyMoving::SlightlyMoving(math::Vector2 const& positionUcs, float lifeTime, float radius)
    : FixedPos(positionUcs, lifeTime),
      _phase(math::RandGen::getGlobal().getFloatInRange(0, 2 * math::pi)),
      _frequencyX(drawFrequency()),
      _frequencyY(drawFrequency()),
      _radius(radius),
      _offset(_offsetAt(lifeTime)) {}

void SlightlyMoving::update(float dt) {
    // First, because the base may raise its event.
    _offset = _offsetAt(_remainingTime - dt);
    FixedPos::update(dt);
}

// Neither axis strays farther than `_radius`. The axes share the phase but draw their own
// frequencies; with equal ones the point would only swing along a diagonal.
math::Vector2 SlightlyMoving::_offsetAt(float remainingTime) const {
    return {_radius * std::sin(remainingTime * _frequencyX + _phase),
            _radius * std::sin(remainingTime * _frequencyY + _phase)};
}

} // namespace ap
