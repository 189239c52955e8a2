/*
 * Answers ray and nearest-point queries on a triangle soup by testing all its faces against one
 * running search, so the cost grows with the face count.
 */
#include "coll/TriangleSoupShape.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(coll::TriangleSoupShape);

namespace coll {

TriangleSoupShape::TriangleSoupShape(datacompile::Input& in) : ShapeWithCpProvider(in) {
    in.relocate(soup);
    in.record(this);
}

bool TriangleSoupShape::raycast(RayQuery const& query, RayResult& result) {
    if (!query.ignores(*this)) {
        NearestHit hit(query.start, query.end);
        for (ext::soup::Face const& face : soup->allFaces()) {
            hit.test(face.triangle());
        }
        result.offer(hit.fraction, hit.normal, this);
    }
    return result.hasHit();
}

bool TriangleSoupShape::getClosestPoint(math::Vector3 const& point, float maxDistance,
                                        math::Vector3& closest) const {
    NearestPoint nearest(point, maxDistance);
    for (ext::soup::Face const& face : soup->allFaces()) {
        nearest.test(face.triangle());
    }
    // Written even when no face was near enough, so callers must look at the returned flag first.
    closest = nearest.point;
    return nearest.isFound;
}

} // namespace coll
