/*
 * Tests rays and segments by projecting the centre onto the line and comparing squared distances
 * with the squared radius. `intersectSegment` hands its length to the ray test as the range. The
 * 2D tests treat the circle as a filled disc, edge included.
 */
#include "math/Intersection.h"

namespace math {
namespace {

bool isInCircle(Vector2 const& point, Vector2 const& centre, float radius) {
    return lengthSquared(point - centre) <= radius * radius;
}

} // namespace

bool intersectRaySphere(Vector3 const& origin, Vector3 const& direction, float maxDistance,
                        Sphere const& sphere, float* outDistance, Vector3* outNormal) {
    Vector3 const toCentre = sphere.centre - origin;
    float const radiusSquared = sphere.radius * sphere.radius;
    float const closestApproach = dot(toCentre, direction);
    // By Pythagoras, the squared distance from the centre to the line. For an origin at 0,
    // direction +X, centre (5, 3, 0) and radius 5 it is 34 - 25 = 9, half the chord is 4, and the
    // ray enters at 5 - 4 = 1.
    float const missSquared = lengthSquared(toCentre) - closestApproach * closestApproach;
    if (missSquared > radiusSquared) {
        return false;
    }

    float const halfChord = std::sqrt(radiusSquared - missSquared);
    bool const startsInside = lengthSquared(toCentre) < radiusSquared;
    float const hitDistance = startsInside ? closestApproach + halfChord : closestApproach - halfChord;
    // Written as a negation so that a NaN distance also counts as a miss.
    if (!(hitDistance >= 0 && hitDistance <= maxDistance)) {
        return false;
    }
    if (outDistance) {
        *outDistance = hitDistance;
    }
    if (outNormal) {
        *outNormal = normalized(origin + direction * hitDistance - sphere.centre);
    }
    return true;
}

bool intersectSegment(Vector3 const& a, Vector3 const& b, Sphere const& sphere, float* outFraction,
                      Vector3* outNormal) {
    Vector3 const span = b - a;
    // Must come before the division by the length below.
    if (span == vZero) {
        return false;
    }
    float const spanLength = length(span);
    float hitDistance = 0;
    if (!intersectRaySphere(a, span / spanLength, spanLength, sphere, &hitDistance, outNormal)) {
        return false;
    }
    if (outFraction) {
        *outFraction = hitDistance / spanLength;
    }
    return true;
}

bool segmentTouchesCircle2D(Vector2 const& a, Vector2 const& b, Vector2 const& centre, float radius) {
    if (isInCircle(a, centre, radius) || isInCircle(b, centre, radius)) {
        return true;
    }
    Vector2 const direction = normalized(b - a);
    float const end = dot(direction, b - a);
    float const foot = dot(direction, centre - a);
    // The nearest point counts only between the ends. From (0, 0) to (10, 0) with centre (4, 2)
    // and radius 3, both ends are outside, but the foot at 4 is within 10 and 2 from the centre. A
    // foot at `a` itself needs no hit here, as `a` was tested above.
    return sign(foot) == sign(end) && foot <= end && isInCircle(a + direction * foot, centre, radius);
}

bool rayTouchesCircle2D(Vector2 const& origin, Vector2 const& direction, Vector2 const& centre,
                        float radius) {
    if (isInCircle(origin, centre, radius)) {
        return true;
    }
    float const foot = dot(direction, centre - origin);
    return foot >= 0 && isInCircle(origin + direction * foot, centre, radius);
}

} // namespace math
