/*
 * Culls boxes against six planes taken from a matrix. Vectors are rows, so each clip coordinate is
 * a dot product with a column, and the planes lie in the space that the matrix maps from. Putting
 * the object's matrix in front thus tests a local box without transforming it.
 */
#include "math/Frustum.h"

#include <algorithm>

namespace math {
namespace {

/// The planes 0 <= z <= w, -w <= x <= w and -w <= y <= w of clip space, not normalised.
Frustum::Planes clipPlanes(Matrix44 const& toClipSpace) {
    Matrix44 const columns = transposed(toClipSpace);
    auto const& [x, y, z, w] = columns.rows;
    return {z, w - z, w - x, w + x, w + y, w - y};
}

bool reachesInside(Frustum::Planes const& planes, AABB const& box) {
    return std::ranges::none_of(planes, [&](Vector4 const& plane) {
        // The corner farthest along the normal decides: for the plane (1, 0, 0, -5) and x from 2
        // to 4, 4 - 5 is negative, so the whole box is outside.
        Vector4 const innermostCorner{plane.x > 0 ? box.max.x : box.min.x,
                                      plane.y > 0 ? box.max.y : box.min.y,
                                      plane.z > 0 ? box.max.z : box.min.z, 1};
        return std::signbit(dot(plane, innermostCorner));
    });
}

} // namespace

void Frustum::set(Matrix44 const& viewProjection) {
    matrix = viewProjection;
    planes = clipPlanes(matrix);
    for (Vector4& plane : planes) {
        float const normalLength = length(xyz(plane));
        // A zero plane gives distance 0 and so rejects nothing.
        plane = normalLength != 0 ? plane / normalLength : v4Zero;
    }
}

bool Frustum::testBox(AABB const& box) const {
    return reachesInside(planes, box);
}

bool Frustum::testTransformedBox(AABB const& box, Matrix43 const& objectMatrix) const {
    return reachesInside(clipPlanes(mulAffine(objectMatrix, matrix)), box);
}

} // namespace math
