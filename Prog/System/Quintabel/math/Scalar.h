#pragma once

#include <bit>
#include <cstdint>
#include <limits>

namespace math {

/// The largest finite float: the distance of "no hit yet".
inline constexpr float infinity = std::numeric_limits<float>::max();

inline constexpr float pi = 3.14159265f;
inline constexpr float radiansPerDegree = 0.017453292f;
inline constexpr float degreesPerRadian = 57.295776f;

/// The index of the lowest set bit; 0 when there is none.
constexpr unsigned nTrailingZeros(uint32_t value) {
    return value == 0 ? 0 : std::countr_zero(value);
}

/// -1, 0 or 1.
constexpr int sign(float value) {
    return (value > 0) - (value < 0);
}

/// `from` at t = 0 and `to` at t = 1, for floats and vectors. t is not clamped.
template <class T>
constexpr T lerp(T const& from, T const& to, float t) {
    return from + (to - from) * t;
}

} // namespace math
