/*
 * Builds collision shapes inside an image: a sphere, a soup of loose triangles, a voxel grid and a
 * list of other shapes. Each function adds its objects, fills them and connects them through
 * Image::link. For a grid, the geometry is first fitted to the triangles, which are then sorted
 * into cells by that same geometry, and each cell stores its own copies of its triangles.
 */
#include "tools/builder/coll/CollisionShapes.h"

namespace builder {
namespace {

namespace vgrid = coll::ext::vgrid;
using math::Vector3;

Vector3 normalOf(Corners const& corners) {
    return normalized(cross(corners[1] - corners[0], corners[2] - corners[0]));
}

/// The lowest and the highest corner of their box.
std::pair<Vector3, Vector3> boundsOf(std::span<Corners const> triangles) {
    // Starts from a real corner, so there must be at least one triangle.
    std::pair bounds(triangles[0][0], triangles[0][0]);
    for (Corners const& corners : triangles) {
        for (Vector3 const& corner : corners) {
            bounds = {minLanes(bounds.first, corner), maxLanes(bounds.second, corner)};
        }
    }
    return bounds;
}

void fitGeometry(vgrid::Geometry& geometry, std::span<Corners const> triangles, float cellSize) {
    auto const [low, high] = boundsOf(triangles);
    geometry.scale = Vector3(1, 1, 1) / cellSize;
    // Moves the lowest corner to zero, in units of cells: with low.x 1 and a cell size of 2, the
    // scale is 0.5 and the offset -0.5, and 1 * 0.5 - 0.5 is 0.
    geometry.offset = -low * geometry.scale;
    // Needs the scale and offset from above. The counts come from the cell of the highest corner,
    // not from the size of the box, so that cell is part of the grid even when the corner lies on
    // a border. A last index of 2 makes 3 cells.
    std::ranges::transform(geometry.cellOf(high), geometry.cellCounts, [](int32_t last) { return last + 1; });
}

/// A triangle goes into every cell of its box.
std::vector<std::vector<Corners>> sortIntoCells(vgrid::Geometry const& geometry,
                                                std::span<Corners const> triangles) {
    std::vector<std::vector<Corners>> cells(geometry.cellCount());
    for (Corners const& corners : triangles) {
        auto const [low, high] = boundsOf({&corners, 1});
        auto const first = geometry.cellOf(low);
        auto const last = geometry.cellOf(high);
        // Both ends are included: a triangle from cell {0, 0, 0} to {1, 0, 2} is stored six times,
        // also in cells that only its box touches.
        for (int32_t x = first[0]; x <= last[0]; ++x) {
            for (int32_t y = first[1]; y <= last[1]; ++y) {
                for (int32_t z = first[2]; z <= last[2]; ++z) {
                    cells[geometry.indexOf({x, y, z})].push_back(corners);
                }
            }
        }
    }
    return cells;
}

vgrid::Cell& addCell(Image& image, std::span<Corners const> triangles) {
    auto& cell = image.add<vgrid::Cell>();
    cell.faceCount = static_cast<uint32_t>(triangles.size());
    auto face = image.makeArray(cell.faces, triangles.size()).begin();
    for (Corners const& corners : triangles) {
        face->a = corners[0];
        face->b = corners[1];
        face->c = corners[2];
        face->normal = normalOf(corners);
        ++face;
    }
    return cell;
}

} // namespace

coll::SphereShape& addSphereShape(Image& image, float radius) {
    auto& shape = image.add<coll::SphereShape>();
    shape.radius = radius;
    return shape;
}

coll::TriangleSoupShape& addSoupShape(Image& image, std::span<Corners const> triangles) {
    auto& shape = image.add<coll::TriangleSoupShape>();
    auto& soup = image.add<coll::ext::soup::TriangleSoup>();
    image.link(shape.soup, soup);
    soup.faceCount = static_cast<uint32_t>(triangles.size());
    // Triangles share no vertices, so two of them take six.
    soup.vertexCount = soup.faceCount * std::tuple_size_v<Corners>;
    Vector3* vertex = image.makeArray(soup.vertices, soup.vertexCount).data();
    auto face = image.makeArray(soup.faces, soup.faceCount).begin();
    for (Corners const& corners : triangles) {
        face->normal = normalOf(corners);
        for (size_t i = 0; i < corners.size(); ++i) {
            *vertex = corners[i];
            image.link(face->vertices[i], vertex++);
        }
        ++face;
    }
    return shape;
}

coll::VoxelGridShape& addGridShape(Image& image, std::span<Corners const> triangles, float cellSize) {
    auto& shape = image.add<coll::VoxelGridShape>();
    auto& grid = image.add<vgrid::VoxelGrid>();
    image.link(shape.grid, grid);
    fitGeometry(grid.geometry, triangles, cellSize);
    auto slot = image.makeArray(grid.triangles.cells, grid.geometry.cellCount()).begin();
    // The contents come in the order of indexOf, and so do the slots. A cell without triangles is
    // added too, with a face count of 0, so each slot gets a link.
    for (std::vector<Corners> const& contents : sortIntoCells(grid.geometry, triangles)) {
        image.link(*slot++, addCell(image, contents));
    }
    return shape;
}

coll::ListShape& addListShape(Image& image, std::vector<coll::Shape*> const& members) {
    auto& list = image.add<coll::ListShape>();
    for (coll::Shape* member : members) {
        // The list refers to its members and doesn't copy them. They were made before it, so in an
        // image that holds nothing else the list becomes the root only through Image::setRoot.
        image.link(image.append(list.members), member);
    }
    return list;
}

} // namespace builder
