#pragma once

#include <concepts>
#include <limits>

namespace cstl {

/// Converts as the ARM processor does, on every target: toward zero, clamped to the integer's range, NaN
/// giving 0. A plain cast is undefined for such values, so every float that data or a script can supply goes
/// through here.
template <std::integral Integer, std::floating_point Float>
constexpr Integer saturate(Float value) {
    using Limits = std::numeric_limits<Integer>;
    // The maximum may round up when it becomes a float; everything below the rounded value still fits.
    if (value >= static_cast<Float>(Limits::max())) {
        return Limits::max();
    }
    if (value > static_cast<Float>(Limits::min())) {
        return static_cast<Integer>(value);
    }
    return value == value ? Limits::min() : Integer{0};
}

} // namespace cstl
