/*
 * Lets GoogleTest print vectors as numbers and compare them by distance, so that one matcher can
 * serve different sizes.
 */
#pragma once

#include "math/Vector.h"

#include <gmock/gmock.h>

#include <ostream>

namespace math {

// GoogleTest finds PrintTo through the argument's type, so these have to be in the vectors' own
// namespace.
inline void PrintTo(Vector2 const& v, std::ostream* out) {
    *out << '(' << v.x << ", " << v.y << ')';
}

inline void PrintTo(Vector3 const& v, std::ostream* out) {
    *out << '(' << v.x << ", " << v.y << ", " << v.z << ')';
}

inline void PrintTo(Vector4 const& v, std::ostream* out) {
    *out << '(' << v.x << ", " << v.y << ", " << v.z << ", " << v.w << ')';
}

} // namespace math

namespace support {

MATCHER_P2(IsWithin, tolerance, expected, "") {
    return math::distance(arg, expected) <= tolerance;
}

/// Matches a vector that equals `expected` up to rounding.
template <math::Vector V>
auto IsNear(V const& expected) {
    return IsWithin(1e-4f, expected);
}

} // namespace support
