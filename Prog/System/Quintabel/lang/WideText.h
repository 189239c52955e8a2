#pragma once

#include "str/Utf.h"

#include <span>

namespace utils {

using WideText = std::span<Utf16 const>;

/// The units of a terminated text, without the terminator.
inline WideText wideText(Utf16 const* text) {
    size_t length = 0;
    while (text[length] != 0) {
        ++length;
    }
    return {text, length};
}

} // namespace utils
