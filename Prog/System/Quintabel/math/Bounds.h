#pragma once

#include "math/Vector.h"

namespace math {

struct Sphere {
    Vector3 centre;
    float radius;
};

/// An axis-aligned box.
struct AABB {
    Vector3 min;
    Vector3 max;
};

} // namespace math
