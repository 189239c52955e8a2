/*
 * Maps three numbers to one entry of a point table.
 */
#include "part/surfaces/MeshSurface.h"

#include "cstl/Saturate.h"

namespace part {

MeshSurface::MeshSurface(std::vector<math::Matrix43> points, math::Vector3 const& grid)
    : _points(std::move(points)), _grid(grid) {
    // One point keeps the modulo in `pickPoint` from dividing by zero.
    if (_points.empty()) {
        _points.push_back(math::mIdentity);
    }
}

void MeshSurface::getEmitMatrix(float u, float v, float w, math::Matrix43& out) const {
    out = point(pickPoint(u, v, w));
}

uint32_t MeshSurface::pickPoint(float u, float v, float w) const {
    // A 4 by 3 by 2 grid with all three at 1 gives 3 + 4 * (2 + 3) = 23, the last point.
    float const place = (_grid.x - 1) * u + _grid.x * ((_grid.y - 1) * v + _grid.y * w * (_grid.z - 1));
    return cstl::saturate<uint32_t>(place) % pointCount();
}

} // namespace part
