#pragma once

#include <cstdint>

/// What the reader and the writer of language tables agree on; docs/formats.md has the layout.
namespace ovs::langtable {

constexpr uint32_t chunkTag(char letter) {
    return uint32_t{'O'} << 24 | 'V' << 16 | 'S' << 8 | letter;
}

inline constexpr uint32_t cipherTag = chunkTag('C');
inline constexpr uint32_t headerTag = chunkTag('H');
inline constexpr uint32_t nameTag = chunkTag('L');
inline constexpr uint32_t dataTag = chunkTag('D');
inline constexpr uint32_t mapTag = chunkTag('M');

inline constexpr uint32_t chunkHeadSize = 8;
inline constexpr uint32_t cipherChunkSize = 16;
inline constexpr uint32_t headerChunkSize = 12;
inline constexpr uint32_t mapEntrySize = 12;
inline constexpr uint32_t chunkAlignment = 4;

inline constexpr uint32_t currentVersion = 0x30002;
/// Files below this version hold single-byte text.
inline constexpr uint32_t firstWideVersion = 0x30000;

/// Scrambles and unscrambles. One stream runs through the whole file: the name, then the texts in entry
/// order.
struct KeyStream {
    template <class Unit>
    Unit apply(Unit unit) {
        unit ^= static_cast<Unit>(key);
        key += step;
        return unit;
    }

    uint32_t key = 0;
    uint32_t step = 0;
};

} // namespace ovs::langtable
