/*
 * Moves a point along a straight line in space and projects it onto the screen, so its pace in
 * pixels changes along the way if the two depths differ. The time left gives the progress, and
 * that gives the depth and the position. A ricochet is a new flight from the pixel and depth
 * reached so far.
 */
#include "game/ap/physics/ShootPhysicZ.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"

namespace ap {

ShootPhysicZ::ShootPhysicZ(math::Vector2 const& start, math::Vector2 const& finish, float time,
                           float startDepth, float finishDepth, luax::Object const& onArrival)
    : ActionPointPhysicsBase(start),
      _start(start),
      _finish(finish),
      _remainingTime(time),
      _totalTime(time),
      _startDepth(startDepth),
      _finishDepth(finishDepth),
      _onArrival(onArrival) {
    // A step of 0 places the point by the same rules as an update. With a total time of 0, it is
    // at the finish at once.
    _advance(0);
}

ComponentPtr<ShootPhysicZ> ShootPhysicZ::createForRicochet(ShootPhysicZ const& source,
                                                           math::Vector2 const& finish, float time,
                                                           float depthChange, luax::Object const& onArrival) {
    float const depth = source._depth();
    return makeComponent<ShootPhysicZ>(source.getPos(), finish, time, depth, depth + depthChange, onArrival);
}

void ShootPhysicZ::update(float dt) {
    _advance(dt);
    // The exact comparison works because `_advance` stops the time at 0.
    if (_remainingTime == 0 && _onArrival && _point) {
        UseScope const inUse(*this);
        _onArrival.call(pointToLua(_point));
    }
}

void ShootPhysicZ::_advance(float dt) {
    _remainingTime = std::max(_remainingTime - dt, 0.0f);
    float const progress = _progress();
    float const depth = _depth();
    if (depth == 0) {
        // There is no perspective in the plane of the eye.
        _position = math::lerp(_start, _finish, progress);
        return;
    }
    math::Vector2 const centre = viewportSize() / 2;
    // An offset from the centre times its depth is a place in space. From offset 0 at depth 1 to
    // offset 100 at depth 3, halfway gives 150 at depth 2, which shows at 75 and not at 50.
    math::Vector2 const inSpace =
        (_start - centre) * _startDepth * (1 - progress) + (_finish - centre) * _finishDepth * progress;
    _position = centre + inSpace / depth;
}

} // namespace ap
