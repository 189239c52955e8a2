#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>

// Address and size arithmetic. Every alignment is a power of two.
namespace mem {

/// What an overflowing size computation yields. No pool can serve it.
inline constexpr size_t impossibleSize = std::numeric_limits<size_t>::max();

constexpr uintptr_t alignDown(uintptr_t value, size_t alignment) {
    return value & ~(uintptr_t{alignment} - 1);
}

/// Wraps when `value` lies within `alignment` of the top; use paddedSize for sizes that a caller chose.
constexpr uintptr_t alignUp(uintptr_t value, size_t alignment) {
    return alignDown(value + alignment - 1, alignment);
}

inline std::byte* alignUp(std::byte* pointer, size_t alignment) {
    auto const address = reinterpret_cast<uintptr_t>(pointer);
    return pointer + (alignUp(address, alignment) - address);
}

/// The largest power of two that divides `value`.
constexpr size_t naturalAlignment(size_t value) {
    return value & (~value + 1);
}

/// The sum, or impossibleSize when it overflows.
constexpr size_t addSizes(size_t a, size_t b) {
    return b > impossibleSize - a ? impossibleSize : a + b;
}

/// The product, or impossibleSize when it overflows.
constexpr size_t multiplySizes(size_t a, size_t b) {
    size_t product = 0;
    return __builtin_mul_overflow(a, b, &product) ? impossibleSize : product;
}

/// `size` rounded up to `alignment`, or impossibleSize when that overflows.
constexpr size_t paddedSize(size_t size, size_t alignment) {
    return addSizes(size, alignment - 1) == impossibleSize ? impossibleSize : alignUp(size, alignment);
}

} // namespace mem
