#pragma once

#include "mem/New.h"

#include <algorithm>
#include <climits>
#include <span>

// What the two streams have in common.
namespace net::proto::detail {

/// Zeroed. Empty when there is no memory, or when protobuf could not count so far.
inline std::span<std::byte> allocateBuffer(size_t size) {
    constexpr size_t alignment = 16;
    std::byte* const bytes =
        size <= INT_MAX ? mem::createArray<std::byte>(mem::defaultPool(), size, alignment) : nullptr;
    return {bytes, bytes ? size : 0};
}

inline void freeBuffer(std::span<std::byte> buffer) {
    mem::freeArray(mem::defaultPool(), buffer.data());
}

/// Hands out everything from `position` on; false when that is nothing.
template <class Void>
bool takeRest(std::span<std::byte> buffer, size_t& position, Void** data, int* size) {
    if (position >= buffer.size()) {
        return false;
    }
    *data = buffer.data() + position;
    *size = static_cast<int>(buffer.size() - position);
    position = buffer.size();
    return true;
}

/// Stops at the end, and tells whether it got all the way.
inline bool skip(std::span<std::byte> buffer, size_t& position, int count) {
    size_t const wanted = position + static_cast<size_t>(std::max(count, 0));
    position = std::min(wanted, buffer.size());
    return count >= 0 && wanted <= buffer.size();
}

} // namespace net::proto::detail
