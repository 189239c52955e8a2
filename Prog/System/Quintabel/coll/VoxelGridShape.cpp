/*
 * Answers ray and nearest-point queries by handing them to the voxel grid, which visits only the
 * cells around the query.
 */
#include "coll/VoxelGridShape.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(coll::VoxelGridShape);

namespace coll {

VoxelGridShape::VoxelGridShape(datacompile::Input& in) : ShapeWithCpProvider(in) {
    in.relocate(grid);
    in.record(this);
}

bool VoxelGridShape::raycast(RayQuery const& query, RayResult& result) {
    if (query.ignores(*this)) {
        return false;
    }
    NearestHit const hit = grid->cast(query.start, query.end);
    result.offer(hit.fraction, hit.normal, this);
    // Tells of this grid alone, whatever `result` held before.
    return hit.isFound();
}

bool VoxelGridShape::getClosestPoint(math::Vector3 const& point, float maxDistance,
                                     math::Vector3& closest) const {
    NearestPoint const nearest = grid->closestPoint(point, maxDistance);
    // Set even when nothing was found.
    closest = nearest.point;
    return nearest.isFound;
}

} // namespace coll
