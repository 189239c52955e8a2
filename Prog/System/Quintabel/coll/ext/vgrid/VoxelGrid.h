#pragma once

#include "coll/Triangle.h"
#include "cstl/Pointer.h"

#include <array>
#include <span>

namespace coll::ext::vgrid {

struct Face {
    DECLARE_TYPE_ID(Face, typeIdOfName("vgrid::Face"));

    Face() = default;
    explicit Face(datacompile::Input& in);

    Triangle triangle() const { return {a, b, c, normal}; }

    math::Vector3 a;
    math::Vector3 b;
    math::Vector3 c;
    math::Vector3 normal;
    uint32_t reserved[4];
};

IMAGE_LAYOUT(Face, 80, (b, 16), (c, 32), (normal, 48));

/// Copies of the faces that reach into one cell.
struct Cell {
    DECLARE_TYPE_ID(Cell, typeIdOfName("vgrid::Cell"));

    Cell() = default;
    explicit Cell(datacompile::Input& in);

    uint32_t faceCount;
    Face* faces;
};

IMAGE_LAYOUT(Cell, 8, (faces, 4));

/// How space is divided into cells.
struct Geometry {
    DECLARE_TYPE_ID(Geometry, typeIdOfName("vgrid::Geometry"));

    using Coordinates = std::array<int32_t, 3>;

    Geometry() = default;
    explicit Geometry(datacompile::Input& in);

    /// It may lie outside the grid.
    Coordinates cellOf(math::Vector3 const& point) const;
    /// X runs fastest, then Y.
    size_t indexOf(Coordinates const& cell) const;
    uint64_t cellCount() const { return uint64_t{cellCounts[0]} * cellCounts[1] * cellCounts[2]; }

    uint32_t cellCounts[3];
    uint32_t reserved[9];
    /// Cells for each unit.
    math::Vector3 scale;
    /// The cell coordinates of the origin.
    math::Vector3 offset;
};

IMAGE_LAYOUT(Geometry, 80, (scale, 48), (offset, 64));

/// The cell table, whose length only the geometry knows. A null cell is empty.
struct Triangles {
    DECLARE_TYPE_ID(Triangles, typeIdOfName("vgrid::Triangles"));

    Triangles() = default;
    explicit Triangles(datacompile::Input& in, uint64_t cellCount = 0);

    cstl::Pointer<Cell>* cells;
    uint32_t reserved;
};

IMAGE_LAYOUT(Triangles, 8);

/// Triangles sorted into the cells of a box, so that a query looks only at those near it.
struct VoxelGrid {
    DECLARE_TYPE_ID(VoxelGrid, typeIdOfName("vgrid::VoxelGrid"));

    VoxelGrid() = default;
    explicit VoxelGrid(datacompile::Input& in);

    NearestHit cast(math::Vector3 const& start, math::Vector3 const& end) const;
    NearestPoint closestPoint(math::Vector3 const& point, float maxDistance) const;

    Geometry geometry;
    Triangles triangles;

private:
    /// Tests the faces of the box of cells between two points, beginning at the first.
    template <class Search>
    void _search(math::Vector3 const& from, math::Vector3 const& to, Search& search) const;
};

IMAGE_LAYOUT(VoxelGrid, 96, (triangles, 80));

} // namespace coll::ext::vgrid
