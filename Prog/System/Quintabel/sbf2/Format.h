#pragma once

#include <cstdint>

/// The constants of the stored form, which docs/formats.md describes.
namespace sbf2::format {

inline constexpr uint32_t version = 0x10040011;
inline constexpr char const* target = "Tizen";

enum ChunkId : uint32_t {
    FileChunk = 0x30050010,
    FirstStringChunk = 0x50030011,
    TargetChunk = 0x50030012,
    ShortInfoChunk = 0x50030013,
    InfoChunk = 0x50030014,
    SecondStringChunk = 0x50020018,
    FileIdChunk = 0x30010017,
    FileTableChunk = 0xa0010015,
    ImportTableChunk = 0xa0010016
};

/// Known, and of no use to the loader.
inline constexpr uint32_t ignoredChunks[] = {0x300e0030, 0xa001001c, 0xa0030020};

inline constexpr uint32_t numberAlignment = 4;
inline constexpr uint32_t fileRecordSize = 28;
inline constexpr uint32_t importEntrySize = 16;
inline constexpr uint32_t importHeaderSize = 16;

/// In a file record's status byte.
inline constexpr int dependentCountShift = 4;

/// An import header's size word holds the load kind in its low bits.
inline constexpr int loadKindBits = 3;
inline constexpr uint32_t loadWithFile = 3;

/// A reference slot is an entry's index, or `noReference`, and the flag.
inline constexpr uint16_t noReference = 0x7fff;
inline constexpr uint16_t waitOnlyFlag = 0x8000;

} // namespace sbf2::format
