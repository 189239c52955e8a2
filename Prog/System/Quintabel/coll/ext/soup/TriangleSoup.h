/*
 * Stores a triangle mesh whose faces point at their corners, so that neighbours can share a
 * vertex, and hands each face out as a self-contained `Triangle`.
 */
#pragma once

#include "coll/Triangle.h"
#include "cstl/ImageLayout.h"

#include <span>

namespace coll::ext::soup {

struct Face {
    Face() = default;
    explicit Face(datacompile::Input& in);

    Triangle triangle() const { return {*vertices[0], *vertices[1], *vertices[2], normal}; }

    /// Image hook.
    bool _Validator() const { return vertices[0] && vertices[1] && vertices[2]; }

    math::Vector3 normal;
    math::Vector3 const* vertices[3];
};

// With 4-byte pointers the three vertices end at 16 + 12 = 28, which padding brings to 32.
IMAGE_LAYOUT(Face, 32, (normal, 0), (vertices, 16));

/// Triangles in no order, which it doesn't own.
struct TriangleSoup {
    TriangleSoup() = default;
    explicit TriangleSoup(datacompile::Input& in);

    std::span<Face const> allFaces() const { return {faces, faceCount}; }

    uint32_t vertexCount;
    uint32_t faceCount;
    math::Vector3* vertices;
    Face* faces;
};

IMAGE_LAYOUT(TriangleSoup, 16, (faceCount, 4), (vertices, 8), (faces, 12));

} // namespace coll::ext::soup
