#pragma once

#include "math/Vector.h"

#include <optional>

namespace coll {

/// A view of a stored face. Its corners wind counter-clockwise around its unit normal; both sides are solid.
struct Triangle {
    /// The fraction of `length` at which a ray of unit direction passes through it.
    std::optional<float> intersect(math::Vector3 const& origin, math::Vector3 const& direction,
                                   float length) const;
    math::Vector3 closestPoint(math::Vector3 const& point) const;

    math::Vector3 const& a;
    math::Vector3 const& b;
    math::Vector3 const& c;
    math::Vector3 const& normal;
};

math::Vector3 closestPointOnSegment(math::Vector3 const& a, math::Vector3 const& b,
                                    math::Vector3 const& point);

/// The first of some triangles that a segment meets.
class NearestHit {
public:
    NearestHit(math::Vector3 const& start, math::Vector3 const& end)
        : _start(start), _direction(normalized(end - start)), _length(distance(start, end)) {}

    void test(Triangle const& triangle);
    bool isFound() const { return fraction != math::infinity; }

    float fraction = math::infinity;
    math::Vector3 normal = math::vZero;

private:
    math::Vector3 _start;
    math::Vector3 _direction;
    float _length;
};

/// The point of some triangles that is nearest to a given one, and nearer than a limit.
class NearestPoint {
public:
    NearestPoint(math::Vector3 const& from, float maxDistance) : _from(from), _distance(maxDistance) {}

    void test(Triangle const& triangle);

    bool isFound = false;
    math::Vector3 point = math::vZero;

private:
    math::Vector3 _from;
    float _distance;
};

} // namespace coll
