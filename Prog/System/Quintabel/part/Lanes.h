#pragma once

#include <cstdint>
#include <cstring>

/// Four numbers worked on at once, for the loops that run for every particle. The results are those of the
/// same operations on single floats, with or without a vector unit.
namespace part::lanes {

using Floats = float __attribute__((vector_size(16)));
using Ints = int32_t __attribute__((vector_size(16)));
using Words = uint32_t __attribute__((vector_size(16)));

/// Four consecutive floats, at any alignment.
inline Floats load(void const* source) {
    Floats result;
    std::memcpy(&result, source, sizeof(result));
    return result;
}

inline void store(void* destination, Floats values) {
    std::memcpy(destination, &values, sizeof(values));
}

inline Floats all(float value) {
    return Floats{value, value, value, value};
}

/// Where a lane of `a` is NaN, both give that of `b`.
inline Floats min(Floats a, Floats b) {
    return a < b ? a : b;
}

inline Floats max(Floats a, Floats b) {
    return a > b ? a : b;
}

/// Clamps to the range from 0 to `largest` and truncates. NaN gives 0.
inline Words saturate(Floats values, float largest) {
    return Words(__builtin_convertvector(min(max(values, all(0)), all(largest)), Ints));
}

} // namespace part::lanes
