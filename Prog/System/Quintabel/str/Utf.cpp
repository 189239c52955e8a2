/*
 * Each conversion runs through one loop, convert, which decodes a character of the source into a
 * code point and encodes that for the target. The overloads of decode and encode, chosen by unit
 * type, hold what is particular to an encoding. Decoding validates, while encoding only checks for
 * room, so code points must come from decode. The pointer converters leave the caller's pointers
 * where they stopped; the terminated ones take a whole text and report only success.
 */
#include "str/Utf.h"

#include <algorithm>
#include <bit>

namespace utils {
namespace {

constexpr Utf32 firstHighSurrogate = 0xD800;
constexpr Utf32 firstLowSurrogate = 0xDC00;
constexpr Utf32 lastLowSurrogate = 0xDFFF;
constexpr Utf32 replacementCharacter = 0xFFFD;
constexpr Utf32 firstSupplementary = 0x10000;
constexpr Utf32 lastCodePoint = 0x10FFFF;
constexpr int surrogateBits = 10;

constexpr int trailBits = 6;
constexpr unsigned trailMask = 0x3F;
constexpr unsigned trailMark = 0x80;
/// By the length of the sequence.
constexpr unsigned leadMarks[] = {0, 0x00, 0xC0, 0xE0, 0xF0};
// Decoding rejects a value below the entry for its length as overlong; encoding searches the same
// table for the length. The 0 for length 1 ends that search.
constexpr Utf32 smallestValues[] = {0, 0, 0x80, 0x800, firstSupplementary};
constexpr int longestSequence = 4;
constexpr int longestAnnouncedSequence = 6;

bool isSurrogate(Utf32 value) {
    return value >= firstHighSurrogate && value <= lastLowSurrogate;
}

bool isLowSurrogate(Utf32 value) {
    return value >= firstLowSurrogate && value <= lastLowSurrogate;
}

/// One character of the source and the number of units that it takes there.
struct Decoded {
    UtfResult result;
    Utf32 value = 0;
    int length = 0;
};

Decoded decode(Utf32 const* source, Utf32 const*, UtfMode mode) {
    if (!isSurrogate(*source) && *source <= lastCodePoint) {
        return {UtfResult::Complete, *source, 1};
    }
    return mode == UtfMode::Strict ? Decoded{UtfResult::SourceIllegal}
                                   : Decoded{UtfResult::Complete, replacementCharacter, 1};
}

Decoded decode(Utf16 const* source, Utf16 const* end, UtfMode mode) {
    Utf32 const first = *source;
    if (isSurrogate(first) && !isLowSurrogate(first)) {
        // A high surrogate at the end counts as cut off in both modes, since its partner may
        // follow in the next piece.
        if (source + 1 == end) {
            return {UtfResult::SourceExhausted};
        }
        if (isLowSurrogate(source[1])) {
            // 0xD83D 0xDE00 gives 0x3D << 10 | 0x200 = 0xF600, and so U+1F600.
            Utf32 const offset =
                (first - firstHighSurrogate) << surrogateBits | (source[1] - firstLowSurrogate);
            return {UtfResult::Complete, firstSupplementary + offset, 2};
        }
    }
    if (isSurrogate(first) && mode == UtfMode::Strict) {
        return {UtfResult::SourceIllegal};
    }
    return {UtfResult::Complete, first, 1};
}

Decoded decode(char const* source, char const* end, UtfMode) {
    auto const lead = static_cast<uint8_t>(*source);
    // Leading one bits give the length: 0 for ASCII, 1 for a stray trail byte. 0xFE and 0xFF have
    // 7 and 8, and are taken as 6.
    int const length = std::min(std::countl_one(lead), longestAnnouncedSequence);
    if (length == 0) {
        return {UtfResult::Complete, lead, 1};
    }
    // Comes before the check for impossible lengths, so 0xF8 with fewer than five bytes left is
    // exhausted, not illegal.
    if (length > end - source) {
        return {UtfResult::SourceExhausted};
    }
    if (length == 1 || length > longestSequence) {
        return {UtfResult::SourceIllegal};
    }
    // For E2 82 AC, 0xE2 - 0xE0 leaves 2, then 2 << 6 | 2 = 0x82, then 0x82 << 6 | 0x2C = 0x20AC.
    Utf32 value = lead - leadMarks[length];
    for (int index = 1; index < length; ++index) {
        auto const trail = static_cast<uint8_t>(source[index]);
        if ((trail & ~trailMask) != trailMark) {
            return {UtfResult::SourceIllegal};
        }
        value = value << trailBits | (trail & trailMask);
    }
    if (value < smallestValues[length] || value > lastCodePoint || isSurrogate(value)) {
        return {UtfResult::SourceIllegal};
    }
    return {UtfResult::Complete, value, length};
}

// The encoders answer false, writing nothing, when the character doesn't fit.

bool encode(Utf32 value, Utf32*& target, Utf32* end) {
    if (target >= end) {
        return false;
    }
    *target++ = value;
    return true;
}

bool encode(Utf32 value, Utf16*& target, Utf16* end) {
    bool const needsPair = value >= firstSupplementary;
    if (end - target < (needsPair ? 2 : 1)) {
        return false;
    }
    if (needsPair) {
        // For U+1F600 the offset 0xF600 splits into 0x3D and 0x200, which gives 0xD83D 0xDE00.
        Utf32 const offset = value - firstSupplementary;
        *target++ = static_cast<Utf16>(firstHighSurrogate + (offset >> surrogateBits));
        value = firstLowSurrogate + offset % (1u << surrogateBits);
    }
    *target++ = static_cast<Utf16>(value);
    return true;
}

bool encode(Utf32 value, char*& target, char* end) {
    int length = longestSequence;
    while (value < smallestValues[length]) {
        --length;
    }
    if (end - target < length) {
        return false;
    }
    // Fills from the last byte back, six bits at a time; what is left of the value fits beside the
    // lead byte's mark.
    for (int index = length - 1; index > 0; --index, value >>= trailBits) {
        target[index] = static_cast<char>(trailMark | (value & trailMask));
    }
    target[0] = static_cast<char>(leadMarks[length] | value);
    target += length;
    return true;
}

template <class From, class To>
UtfResult convert(From const*& source, From const* sourceEnd, To*& target, To* targetEnd, UtfMode mode) {
    while (source < sourceEnd) {
        Decoded const character = decode(source, sourceEnd, mode);
        if (character.result != UtfResult::Complete) {
            return character.result;
        }
        if (!encode(character.value, target, targetEnd)) {
            return UtfResult::TargetExhausted;
        }
        // Moves only after the character is written, so a stop leaves the source at the one that
        // failed.
        source += character.length;
    }
    return UtfResult::Complete;
}

template <class From, class To>
bool convertTerminated(From const* text, To* buffer, size_t capacity) {
    // Comes before the null check, so a null text also leaves a terminated buffer if there is any
    // capacity.
    std::fill_n(buffer, capacity, To(0));
    if (!text || capacity == 0) {
        return false;
    }
    From const* end = text;
    while (*end) {
        ++end;
    }
    // The last unit is withheld and stays 0: a capacity of 3 takes at most 2 units of text.
    return convert(text, end, buffer, buffer + capacity - 1, UtfMode::Strict) == UtfResult::Complete;
}

} // namespace

UtfResult convertUtf32ToUtf16(Utf32 const** source, Utf32 const* sourceEnd, Utf16** target, Utf16* targetEnd,
                              UtfMode mode) {
    bool skipped = false;
    UtfResult result = convert(*source, sourceEnd, *target, targetEnd, mode);
    // A surrogate isn't above the limit, so it still stops a strict conversion.
    while (result == UtfResult::SourceIllegal && **source > lastCodePoint) {
        skipped = true;
        result = convert(++*source, sourceEnd, *target, targetEnd, mode);
    }
    // A skip is reported only when the rest was converted; an exhausted target keeps its own
    // result.
    return skipped && result == UtfResult::Complete ? UtfResult::SourceIllegal : result;
}

UtfResult convertUtf16ToUtf32(Utf16 const** source, Utf16 const* sourceEnd, Utf32** target, Utf32* targetEnd,
                              UtfMode mode) {
    return convert(*source, sourceEnd, *target, targetEnd, mode);
}

UtfResult convertUtf16ToUtf8(Utf16 const** source, Utf16 const* sourceEnd, char** target, char* targetEnd,
                             UtfMode mode) {
    return convert(*source, sourceEnd, *target, targetEnd, mode);
}

UtfResult convertUtf8ToUtf16(char const** source, char const* sourceEnd, Utf16** target, Utf16* targetEnd,
                             UtfMode mode) {
    return convert(*source, sourceEnd, *target, targetEnd, mode);
}

bool utf8Toutf16(char const* text, Utf16* buffer, size_t capacity) {
    return convertTerminated(text, buffer, capacity);
}

bool utf16Toutf8(Utf16 const* text, char* buffer, size_t capacity) {
    return convertTerminated(text, buffer, capacity);
}

} // namespace utils
