#pragma once

#include "math/Bounds.h"
#include "math/Matrix.h"

#include <array>

namespace math {

/// What a view-projection matrix can see, for culling.
struct Frustum {
    /// Near, far, right, left, bottom, top. A point p is inside plane n when dot(n, (p, 1)) >= 0.
    using Planes = std::array<Vector4, 6>;

    void set(Matrix44 const& viewProjection);

    /// False only when the world-space box lies wholly outside one of the planes.
    bool testBox(AABB const& box) const;

    /// The same for a box in the local space of an object.
    bool testTransformedBox(AABB const& box, Matrix43 const& objectMatrix) const;

    Planes planes;
    Matrix44 matrix;
};

} // namespace math
