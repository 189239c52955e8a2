#pragma once

#include "part/IEmitSurface.h"

#include <vector>

namespace part {

/// A fixed table of places, which the three random numbers address like a grid.
class MeshSurface final : public IEmitSurface {
public:
    /// `grid` holds the number of points along each axis. Without points, particles start at the origin.
    MeshSurface(std::vector<math::Matrix43> points, math::Vector3 const& grid);

    void getEmitMatrix(float u, float v, float w, math::Matrix43& out) const override;
    rtti::TypeId typeId() const override { return rtti::typeId<MeshSurface>; }

    /// Wraps around the table.
    uint32_t pickPoint(float u, float v, float w) const;
    math::Matrix43 const& point(uint32_t index) const { return _points[index]; }
    uint32_t pointCount() const { return static_cast<uint32_t>(_points.size()); }

private:
    std::vector<math::Matrix43> _points;
    math::Vector3 _grid;
};

} // namespace part
