#pragma once

#include <cstdint>

// A table is a curve over [0, 1], sampled at `count` even steps. An empty one is 0 everywhere.
namespace math {

/// Linear between the samples. `t` is clamped; NaN counts as 0.
float interpolateTable(float const* table, uint32_t count, float t);

namespace spline {

/// The integral over [a, b], with 0 <= a <= b <= 1, by the trapezoid rule.
float integrateTable(float const* table, uint32_t count, float a, float b);

/// The same for any bounds, with the curve repeating. Swapping the bounds changes the sign.
float integrateTableRepeating(float const* table, uint32_t count, float a, float b);

} // namespace spline
} // namespace math
