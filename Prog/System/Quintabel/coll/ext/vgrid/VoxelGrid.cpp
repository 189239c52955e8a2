/*
 * Finds ray hits and nearest points in a grid whose cells list the faces reaching into them. A
 * query turns its two corner points into cell coordinates with `cellOf` and cuts them to the grid,
 * axis by axis, with `AxisWalk`. `_search` then feeds the faces of the remaining box of cells to a
 * search object that keeps the best result.
 */
#include "coll/ext/vgrid/VoxelGrid.h"

#include "cstl/Saturate.h"
#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(coll::ext::vgrid::Face);
DATACOMPILE_REGISTER(coll::ext::vgrid::Cell);
DATACOMPILE_REGISTER(coll::ext::vgrid::Geometry);
DATACOMPILE_REGISTER(coll::ext::vgrid::Triangles);
DATACOMPILE_REGISTER(coll::ext::vgrid::VoxelGrid);

namespace coll::ext::vgrid {
namespace {

/// Keeps the product of the three counts from overflowing.
constexpr uint32_t maxCellsPerAxis = 1 << 20;

/// The cells of one axis that lie between two coordinates and inside the grid, in that direction.
struct AxisWalk {
    // For 10 cells, a walk from 12 to 7 has low 7 and high 9, and visits 9, 8 and 7. From 12 to 15
    // it gets low 12 and high 9, so the count is 0, as it is for an axis without cells.
    AxisWalk(int32_t from, int32_t to, uint32_t cellCount) : step(from <= to ? 1 : -1) {
        int32_t const low = std::max(std::min(from, to), 0);
        int32_t const high = std::min(std::max(from, to), static_cast<int32_t>(cellCount) - 1);
        first = step > 0 ? low : high;
        count = low <= high ? high - low + 1 : 0;
    }

    int32_t at(int32_t index) const { return first + index * step; }

    int32_t step;
    int32_t first;
    int32_t count;
};

} // namespace

Face::Face(datacompile::Input& in) {
    in.record(this);
}

Cell::Cell(datacompile::Input& in) {
    in.relocateArray(faces, faceCount);
    in.record(this);
}

Geometry::Geometry(datacompile::Input& in) {
    // Three axes of 2^20 cells give at most 2^60, which `cellCount` can hold.
    in.require(std::ranges::max(cellCounts) <= maxCellsPerAxis, "a voxel grid is too large");
    in.record(this);
}

Geometry::Coordinates Geometry::cellOf(math::Vector3 const& point) const {
    math::Vector3 const place = offset + point * scale;
    // With a scale of 2 and an offset of 3, x = -1.75 gives -0.5 and so cell -1; truncating would
    // move it into cell 0, inside the grid. Saturating keeps far points in range, where a plain
    // cast would be undefined.
    auto const floored = [](float value) { return cstl::saturate<int32_t>(std::floor(value)); };
    return {floored(place.x), floored(place.y), floored(place.z)};
}

size_t Geometry::indexOf(Coordinates const& cell) const {
    // Counts of 4, 3 and 2 put cell (1, 2, 1) at 1 + (2 + 3 * 1) * 4 = 21. The cell must lie
    // inside the grid, as nothing is checked here.
    return cell[0] + (cell[1] + size_t{cellCounts[1]} * cell[2]) * cellCounts[0];
}

Triangles::Triangles(datacompile::Input& in, uint64_t cellCount) {
    in.relocateArray(cells, cellCount);
    in.record(this);
}

// Members are built in declaration order, so the counts have passed their check before they size
// the cell table.
VoxelGrid::VoxelGrid(datacompile::Input& in) : geometry(in), triangles(in, geometry.cellCount()) {
    in.record(this);
}

template <class Search>
void VoxelGrid::_search(math::Vector3 const& from, math::Vector3 const& to, Search& search) const {
    Geometry::Coordinates const start = geometry.cellOf(from);
    Geometry::Coordinates const end = geometry.cellOf(to);
    auto const walk = [&](int axis) { return AxisWalk(start[axis], end[axis], geometry.cellCounts[axis]); };
    AxisWalk const xs = walk(0);
    AxisWalk const ys = walk(1);
    AxisWalk const zs = walk(2);
    if (zs.count == 0) {
        return;
    }
    // A ray gets the full box between its ends, not just the cells on its line, and a face copied
    // into several of them is tested once for each.
    for (int32_t x = 0; x < xs.count; ++x) {
        for (int32_t y = 0; y < ys.count; ++y) {
            for (int32_t z = 0; z < zs.count; ++z) {
                Cell const* const cell = triangles.cells[geometry.indexOf({xs.at(x), ys.at(y), zs.at(z)})];
                for (uint32_t i = 0; cell && i < cell->faceCount; ++i) {
                    search.test(cell->faces[i].triangle());
                }
            }
        }
    }
}

NearestHit VoxelGrid::cast(math::Vector3 const& start, math::Vector3 const& end) const {
    NearestHit hit(start, end);
    _search(start, end, hit);
    return hit;
}

NearestPoint VoxelGrid::closestPoint(math::Vector3 const& point, float maxDistance) const {
    // A cube of this half-width encloses the whole sphere of radius `maxDistance`.
    math::Vector3 const reach = {maxDistance, maxDistance, maxDistance};
    NearestPoint nearest(point, maxDistance);
    _search(point - reach, point + reach, nearest);
    return nearest;
}

} // namespace coll::ext::vgrid
