/*
 * Answers raycasts and closest-point queries in the sphere's own space, so callers must convert
 * their points first.
 */
#include "coll/SphereShape.h"

#include "datacompile/AutoRegister.h"
#include "math/Intersection.h"

DATACOMPILE_REGISTER(coll::SphereShape);

namespace coll {

SphereShape::SphereShape(datacompile::Input& in) : ShapeWithCpProvider(in) {
    in.record(this);
}

bool SphereShape::raycast(RayQuery const& query, RayResult& result) {
    float fraction = 1;
    math::Vector3 normal{};
    if (query.ignores(*this) ||
        !math::intersectSegment(query.start, query.end, {math::vZero, radius}, &fraction, &normal)) {
        return false;
    }
    result.offer(fraction, normal, this);
    return true;
}

bool SphereShape::getClosestPoint(math::Vector3 const& point, float maxDistance,
                                  math::Vector3& closest) const {
    // The left side is negative inside the sphere. With radius 2, a point 3 from the centre gives
    // 1, which a limit of 1 already refuses.
    if (length(point) - radius >= maxDistance) {
        return false;
    }
    closest = normalized(point) * radius;
    return true;
}

} // namespace coll
