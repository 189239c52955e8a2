#pragma once

#include <cstdint>
#include <vector>

namespace builder {

/// What the mesh shader reads.
struct MeshVertex {
    float position[3];
    float normal[3];
    float uv[2];
};

/// Triangles whose fronts wind counter-clockwise.
struct Triangles {
    std::vector<MeshVertex> vertices;
    std::vector<uint16_t> indices;
};

/// Both are centred on the origin, and have the whole texture on each face. The rectangle faces +Z.
Triangles rectangle(float width, float height);
Triangles box(float width, float height, float depth);

} // namespace builder
