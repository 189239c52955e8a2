#pragma once

#include <cstddef>
#include <cstdint>

/// The constants of the image format, which docs/formats.md describes.
namespace datacompile::format {

/// The header word holds the class count above the logarithm of the object alignment.
inline constexpr unsigned classCountShift = 8;
inline constexpr uint32_t alignmentLogMask = 0xFF;
inline constexpr size_t headerWordSize = 4;
inline constexpr size_t headerAlignment = 4;

/// A type id and a byte total.
inline constexpr size_t classEntrySize = 8;

/// The type id of a block of plain data, which the loader skips.
inline constexpr uint32_t plainDataId = 0;

/// A stored pointer is the distance from its own slot to its target, in 31 bits; 0 is null.
inline constexpr uint32_t pointerMask = 0x7FFFFFFF;

constexpr int32_t pointerDistance(uint32_t stored) {
    return static_cast<int32_t>(stored << 1) >> 1;
}

/// Its first bytes fill the slot of a virtual table.
inline constexpr char virtualTablePlaceholder[] = "vtblFieldPlaceHolder";

} // namespace datacompile::format
