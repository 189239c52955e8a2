/*
 * Scales the stored coordinates to texels, takes from the first triangle the affine map from
 * texels to positions, then clamps each vertex to the region and moves it by that map. The map
 * must be taken after the scaling and before the clamping, since a clamped corner would no longer
 * match its position. A list that isn't empty needs at least three vertices.
 */
#include "swf/TextureFit.h"

#include "swf/Geometry.h"

#include <algorithm>
#include <optional>

namespace swf {
namespace {

/// The affine map from (u, v) to (x, y) that three vertices define, if they do.
std::optional<Matrix> texelsToPositions(Shape::Vertex const& a, Shape::Vertex const& b,
                                        Shape::Vertex const& c) {
    float const du1 = a.u - b.u, dv1 = a.v - b.v, dx1 = a.x - b.x, dy1 = a.y - b.y;
    float const du2 = a.u - c.u, dv2 = a.v - c.v, dx2 = a.x - c.x, dy2 = a.y - c.y;
    float const determinant = du1 * dv2 - du2 * dv1;
    // The three texel points lie on one line, so no single map follows from them.
    if (determinant == 0) {
        return std::nullopt;
    }
    Matrix map;
    map.a = (dx1 * dv2 - dx2 * dv1) / determinant;
    map.c = (dy1 * dv2 - dy2 * dv1) / determinant;
    map.b = (dx1 * du2 - dx2 * du1) / -determinant;
    map.d = (dy1 * du2 - dy2 * du1) / -determinant;
    map.tx = a.x - map.a * a.u - map.b * a.v;
    map.ty = a.y - map.c * a.u - map.d * a.v;
    return map;
}

} // namespace

void fitToTexture(std::span<Shape::Vertex> vertices, Shape::Texture const& texture, float width,
                  float height) {
    if (vertices.empty()) {
        return;
    }
    for (Shape::Vertex& vertex : vertices) {
        vertex.u = vertex.u * texture.uScale + texture.uOffset;
        vertex.v = vertex.v * texture.vScale + texture.vOffset;
    }
    std::optional<Matrix> const map = texelsToPositions(vertices[0], vertices[1], vertices[2]);
    for (Shape::Vertex& vertex : vertices) {
        float const u = std::max(std::min(vertex.u, texture.uMax), texture.uMin);
        float const v = std::max(std::min(vertex.v, texture.vMax), texture.vMin);
        if (map) {
            // With x = 2u + 10, a vertex at u = 4 that is clamped to uMax = 3 moves from x = 18 to
            // 16.
            vertex.x = map->mapX(u, v);
            vertex.y = map->mapY(u, v);
        }
        vertex.u = u / width;
        vertex.v = v / height;
    }
}

} // namespace swf
