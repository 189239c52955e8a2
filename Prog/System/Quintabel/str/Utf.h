#pragma once

#include <cstddef>
#include <cstdint>

/// Conversions between UTF-8, UTF-16 (the engine's visible text) and UTF-32 (the platform's wide characters).
namespace utils {

using Utf16 = uint16_t;
using Utf32 = uint32_t;

enum class UtfResult {
    Complete,
    SourceExhausted, ///< the source ends inside a sequence
    TargetExhausted, ///< no room for the next character
    SourceIllegal,
};

enum class UtfMode {
    Strict,  ///< ill-formed input stops the conversion
    Lenient, ///< unpaired UTF-16 surrogates pass, and impossible UTF-32 values become U+FFFD
};

// Each converter advances both pointers. When it stops early, the source stands at the sequence that it
// couldn't convert, and nothing of that sequence is written.

/// A value above U+10FFFF makes a strict result SourceIllegal, but is skipped rather than stopped at.
UtfResult convertUtf32ToUtf16(Utf32 const** source, Utf32 const* sourceEnd, Utf16** target, Utf16* targetEnd,
                              UtfMode mode);
UtfResult convertUtf16ToUtf32(Utf16 const** source, Utf16 const* sourceEnd, Utf32** target, Utf32* targetEnd,
                              UtfMode mode);
UtfResult convertUtf16ToUtf8(Utf16 const** source, Utf16 const* sourceEnd, char** target, char* targetEnd,
                             UtfMode mode);
/// Ill-formed UTF-8 stops the conversion in both modes.
UtfResult convertUtf8ToUtf16(char const** source, char const* sourceEnd, Utf16** target, Utf16* targetEnd,
                             UtfMode mode);

/// Strictly convert a terminated text into `capacity` units, zero-filling the rest. They answer whether all
/// of it was converted; the buffer is terminated either way.
bool utf8Toutf16(char const* text, Utf16* buffer, size_t capacity);
bool utf16Toutf8(Utf16 const* text, char* buffer, size_t capacity);

} // namespace utils
