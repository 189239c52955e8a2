#pragma once

#include "coll/ListShape.h"
#include "coll/SphereShape.h"
#include "coll/TriangleSoupShape.h"
#include "coll/VoxelGridShape.h"
#include "tools/builder/Image.h"

// Each adds a collision shape to an image. The first is its root, unless `Image::setRoot` names another.
namespace builder {

/// Wound counter-clockwise.
using Corners = std::array<math::Vector3, 3>;

coll::SphereShape& addSphereShape(Image& image, float radius);
coll::TriangleSoupShape& addSoupShape(Image& image, std::span<Corners const> triangles);
/// A grid of cubes of that size around the triangles, of which there must be at least one.
coll::VoxelGridShape& addGridShape(Image& image, std::span<Corners const> triangles, float cellSize);
coll::ListShape& addListShape(Image& image, std::vector<coll::Shape*> const& members);

} // namespace builder
