#pragma once

#include <string>
#include <string_view>

namespace platform {

// Conversions that never fail: whatever is malformed becomes U+FFFD.

std::u16string toUtf16(std::string_view utf8);
std::string toUtf8(std::u16string_view units);
void appendUtf16(std::u16string& units, char32_t codePoint);

constexpr bool isHighSurrogate(char32_t unit) {
    return unit >= 0xD800 && unit <= 0xDBFF;
}

constexpr bool isLowSurrogate(char32_t unit) {
    return unit >= 0xDC00 && unit <= 0xDFFF;
}

} // namespace platform
