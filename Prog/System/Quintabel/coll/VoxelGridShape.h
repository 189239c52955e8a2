/*
 * Wraps a voxel grid as a collision shape that holds no faces itself, only a pointer to a grid
 * given by the caller or found in a loaded image.
 */
#pragma once

#include "coll/Shape.h"
#include "coll/ext/vgrid/VoxelGrid.h"

namespace coll {

/// The faces of a grid, which must outlive the shape.
class VoxelGridShape final : public ShapeWithCpProvider {
public:
    explicit VoxelGridShape(ext::vgrid::VoxelGrid const& grid) : grid(&grid) {}
    explicit VoxelGridShape(datacompile::Input& in);

    bool raycast(RayQuery const& query, RayResult& result) override;
    bool getClosestPoint(math::Vector3 const& point, float maxDistance,
                         math::Vector3& closest) const override;
    Type getType() const override { return VoxelGrid; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<VoxelGridShape>; }

    /// Image hook.
    bool _Validator() const { return grid != nullptr; }

    // An initializer here would overwrite the value that the loading constructor expects to find
    // in the object's memory already.
    ext::vgrid::VoxelGrid const* grid;
};

IMAGE_LAYOUT(VoxelGridShape, 12, (grid, 8));

} // namespace coll
