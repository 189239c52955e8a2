/*
 * Converts one code point at a time. `toUtf16` takes them off the front of a shrinking view and
 * `appendUtf16` writes each as one or two units; `toUtf8` joins surrogate pairs and writes one to
 * four bytes for each.
 */
#include "platform/base/Unicode.h"

#include <bit>

namespace platform {
namespace {

constexpr char32_t replacement = 0xFFFD;
constexpr char32_t firstSupplementary = 0x10000;
/// By the number of continuation bytes: the smallest code point that needs them, and the lead byte's mark.
constexpr char32_t smallestCodePoint[] = {0, 0x80, 0x800, firstSupplementary};
constexpr unsigned char leadMark[] = {0, 0xC0, 0xE0, 0xF0};

bool isScalarValue(char32_t codePoint) {
    return codePoint <= 0x10FFFF && !isHighSurrogate(codePoint) && !isLowSurrogate(codePoint);
}

/// Removes the first character from `utf8`, which is not empty.
char32_t takeCodePoint(std::string_view& utf8) {
    auto const lead = static_cast<unsigned char>(utf8.front());
    utf8.remove_prefix(1);
    // The leading one bits give the sequence's length: none is ASCII, one is a stray continuation
    // byte.
    int const length = std::countl_one(lead);
    if (length == 0) {
        return lead;
    }
    if (length == 1 || length > 4) {
        return replacement;
    }
    char32_t codePoint = lead & (0x7F >> length);
    for (int i = 1; i < length; ++i) {
        // The offending byte stays in the view and starts the next character: C3 41 gives U+FFFD
        // and then "A".
        if (utf8.empty() || (utf8.front() & 0xC0) != 0x80) {
            return replacement;
        }
        codePoint = codePoint << 6 | (utf8.front() & 0x3F);
        utf8.remove_prefix(1);
    }
    // Rejects overlong forms, such as C0 80 for 0. Surrogates and values above 0x10FFFF are left
    // to `appendUtf16`.
    return codePoint >= smallestCodePoint[length - 1] ? codePoint : replacement;
}

void appendUtf8(std::string& utf8, char32_t codePoint) {
    int continuations = 3;
    // Ends at index 0 at the latest. U+20AC stops at 2 and becomes E2 82 AC.
    while (codePoint < smallestCodePoint[continuations]) {
        --continuations;
    }
    utf8 += static_cast<char>(leadMark[continuations] | codePoint >> (6 * continuations));
    while (continuations-- > 0) {
        utf8 += static_cast<char>(0x80 | (codePoint >> (6 * continuations) & 0x3F));
    }
}

} // namespace

std::u16string toUtf16(std::string_view utf8) {
    std::u16string units;
    units.reserve(utf8.size());
    while (!utf8.empty()) {
        appendUtf16(units, takeCodePoint(utf8));
    }
    return units;
}

std::string toUtf8(std::u16string_view units) {
    std::string utf8;
    utf8.reserve(units.size());
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t codePoint = units[i];
        if (isHighSurrogate(codePoint) && i + 1 < units.size() && isLowSurrogate(units[i + 1])) {
            // `++i` consumes the low half too: D83D DE00 becomes U+1F600.
            codePoint = firstSupplementary + ((codePoint & 0x3FF) << 10 | (units[++i] & 0x3FF));
        }
        appendUtf8(utf8, isScalarValue(codePoint) ? codePoint : replacement);
    }
    return utf8;
}

void appendUtf16(std::u16string& units, char32_t codePoint) {
    if (!isScalarValue(codePoint)) {
        units += static_cast<char16_t>(replacement);
    } else if (codePoint < firstSupplementary) {
        units += static_cast<char16_t>(codePoint);
    } else {
        // Leaves 20 bits, ten for each half.
        codePoint -= firstSupplementary;
        units += static_cast<char16_t>(0xD800 | codePoint >> 10);
        units += static_cast<char16_t>(0xDC00 | (codePoint & 0x3FF));
    }
}

} // namespace platform
