#pragma once

#include <cstddef>
#include <span>
#include <string_view>
#include <type_traits>

namespace cstl {

/// How the engine's strings show their text. The standard views don't take UTF-16 units held as `unsigned
/// short`.
template <class C>
using StringView = std::conditional_t<std::is_same_v<C, char>, std::string_view, std::span<C const>>;

/// The units before the terminator; 0 for null.
template <class C>
constexpr size_t stringLength(C const* text) {
    size_t length = 0;
    while (text && text[length] != 0) {
        ++length;
    }
    return length;
}

} // namespace cstl
