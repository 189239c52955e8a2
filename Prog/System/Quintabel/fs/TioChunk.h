#pragma once

#include <cstdint>

namespace fs {

/// The head of a tagged chunk; docs/formats.md describes the format.
struct TioChunkHeader {
    static constexpr int containerFlag = 0x0400;
    static constexpr int kindMask = 0xF000;
    static constexpr int dwordKind = 0x3000;
    static constexpr int stringKind = 0x4000;
    static constexpr int entryKind = 0x9000;

    /// The stored size of tag and end.
    static constexpr uint32_t shortSize = 6;

    bool hasExtra() const { return (tag & containerFlag) != 0 || (tag & kindMask) == entryKind; }

    uint16_t tag = 0;
    /// The stream offset of the first byte after the chunk. While a writer has the chunk open: of its start.
    uint32_t end = 0;
    uint32_t extra = 0;
};

} // namespace fs
