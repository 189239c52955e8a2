/*
 * Makes a rectangle and a box out of separate faces with four corners each. Faces share no
 * vertices, since each has its own normal and texture coordinates, so a box takes 24 vertices and
 * 36 indices.
 */
#include "tools/builder/gfx/Shapes.h"

#include "math/Vector.h"

namespace builder {
namespace {

using math::Vector3;

/// `right` and `up` lead from the centre to the edges, as seen from the front.
void addFace(Triangles& shape, Vector3 const& centre, Vector3 const& right, Vector3 const& up) {
    // Indices have 16 bits, so a shape can address at most 65536 vertices.
    auto const first = static_cast<uint16_t>(shape.vertices.size());
    Vector3 const normal = math::normalized(math::cross(right, up));
    for (auto const& [u, v] : {std::pair{0.0f, 0.0f}, {0, 1}, {1, 1}, {1, 0}}) {
        // Here u runs to the right and v downwards: (0, 0) is the top left corner and (1, 1) the
        // bottom right one.
        Vector3 const corner = centre + right * (2 * u - 1) + up * (1 - 2 * v);
        shape.vertices.push_back({{corner.x, corner.y, corner.z}, {normal.x, normal.y, normal.z}, {u, v}});
    }
    for (uint16_t corner : {0, 1, 2, 0, 2, 3}) {
        shape.indices.push_back(first + corner);
    }
}

} // namespace

Triangles rectangle(float width, float height) {
    Triangles shape;
    addFace(shape, math::vZero, {width / 2, 0, 0}, {0, height / 2, 0});
    return shape;
}

Triangles box(float width, float height, float depth) {
    Vector3 const x(width / 2, 0, 0);
    Vector3 const y(0, height / 2, 0);
    Vector3 const z(0, 0, depth / 2);
    Triangles shape;
    // In each call, right cross up must point the same way as the centre, or the face would look
    // inwards: for the third, -z cross y is +x.
    addFace(shape, z, x, y);
    addFace(shape, -z, -x, y);
    addFace(shape, x, -z, y);
    addFace(shape, -x, z, y);
    addFace(shape, y, x, -z);
    addFace(shape, -y, x, z);
    return shape;
}

} // namespace builder
