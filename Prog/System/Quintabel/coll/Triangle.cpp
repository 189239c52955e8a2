/*
 * Intersects segments with triangles and finds closest points on them. `NearestHit` and
 * `NearestPoint` take triangles one at a time and keep a result only if it is strictly nearer, so
 * order matters just for ties.
 */
#include "coll/Triangle.h"

#include <algorithm>

namespace coll {
namespace {

using math::Vector3;

/// For a point in the triangle's plane.
bool isInside(Triangle const& triangle, Vector3 const& point) {
    // The cross product points along the normal when the point is to the left of the edge. Zero is
    // on the edge and counts as inside.
    auto const isWithinEdge = [&](Vector3 const& from, Vector3 const& to) {
        return dot(cross(to - from, point - to), triangle.normal) >= 0;
    };
    return isWithinEdge(triangle.a, triangle.b) && isWithinEdge(triangle.b, triangle.c) &&
           isWithinEdge(triangle.c, triangle.a);
}

} // namespace

std::optional<float> Triangle::intersect(Vector3 const& origin, Vector3 const& direction,
                                         float length) const {
    float const approach = dot(direction, normal);
    // A parallel ray misses, even within the plane, and would divide by zero below.
    if (approach == 0) {
        return std::nullopt;
    }
    // From 3 above the plane straight down this is -3 / -1 = 3, and a length of 4 gives the
    // fraction 0.75. From behind both signs flip, so that side is hit too.
    float const distance = dot(a - origin, normal) / approach;
    bool const isHit = distance >= 0 && distance <= length && isInside(*this, origin + direction * distance);
    return isHit ? std::optional(distance / length) : std::nullopt;
}

Vector3 Triangle::closestPoint(Vector3 const& point) const {
    Vector3 const projection = point - normal * dot(point - a, normal);
    // A face without area has no normal, and everything would count as inside it.
    if (normal != math::vZero && isInside(*this, projection)) {
        return projection;
    }
    // Outside the face, the nearest point lies on one of the edges.
    return std::ranges::min({closestPointOnSegment(a, b, point), closestPointOnSegment(b, c, point),
                             closestPointOnSegment(c, a, point)},
                            {}, [&](Vector3 const& candidate) { return lengthSquared(candidate - point); });
}

Vector3 closestPointOnSegment(Vector3 const& a, Vector3 const& b, Vector3 const& point) {
    float const sizeSquared = lengthSquared(b - a);
    // On a segment from 0 to 4, the point 6 gives 24 / 16 = 1.5, clamped to the end `b`.
    return sizeSquared == 0 ? a
                            : math::lerp(a, b, std::clamp(dot(point - a, b - a) / sizeSquared, 0.0f, 1.0f));
}

void NearestHit::test(Triangle const& triangle) {
    if (std::optional<float> const hit = triangle.intersect(_start, _direction, _length);
        hit && *hit < fraction) {
        fraction = *hit;
        normal = triangle.normal;
    }
}

void NearestPoint::test(Triangle const& triangle) {
    Vector3 const candidate = triangle.closestPoint(_from);
    // `_distance` starts as the limit, so a point exactly that far away is not found.
    if (float const away = distance(candidate, _from); away < _distance) {
        _distance = away;
        point = candidate;
        isFound = true;
    }
}

} // namespace coll
