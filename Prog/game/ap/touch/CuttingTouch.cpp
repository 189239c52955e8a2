/*
 * Tests the finger's stroke between its previous and its present position, after turning both into
 * pixels to match the radius.
 */
#include "game/ap/touch/CuttingTouch.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "math/Intersection.h"

namespace ap::touch {

bool CuttingTouch::_isHitBy(TouchRecord const& touch) const {
    math::Vector3 const finger = inScreenPlane(UCSToScreen(touch.position()));
    math::Vector3 const previous = inScreenPlane(UCSToScreen(touch.previousPosition()));
    math::Vector3 const centre = inScreenPlane(_point->getScreenPos());
    // A resting finger makes a segment without length, and a short stroke can lie wholly inside
    // the circle. The two distances settle these cases without the segment test.
    return math::distance(finger, centre) <= _radius || math::distance(previous, centre) <= _radius ||
           math::intersectSegment(finger, previous, {centre, _radius});
}

} // namespace ap::touch
