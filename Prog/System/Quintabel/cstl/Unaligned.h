#pragma once

#include <cstring>
#include <type_traits>

/// Whole values at any address, in the machine's own byte order and without a range check. For bytes that
/// nobody has checked yet, use `ByteReader`.
namespace cstl {

template <class T>
T loadUnaligned(void const* source) {
    static_assert(std::is_trivially_copyable_v<T>);
    T value;
    std::memcpy(&value, source, sizeof(T));
    return value;
}

template <class T>
void storeUnaligned(void* destination, T const& value) {
    static_assert(std::is_trivially_copyable_v<T>);
    std::memcpy(destination, &value, sizeof(T));
}

} // namespace cstl
