#pragma once

#include <cstdint>

/// The chunks of a spline file; docs/formats.md has their order.
namespace math::spline::format {

enum ChunkTag : uint16_t {
    FileHeader = 0x3801,
    FloatFileHeader = 0x5801,
    FileName = 0x4802,
    Entry = 0x9200,
    Type = 0x305E,
    ValueDimension = 0x3058,
    ArgumentDimension = 0x3059,
    Flags = 0x305C,
    KeySize = 0x305D,
    KeyList = 0x865D,
    KeyEntry = 0x805B,
    OldStyleSpline = 0x065A,
};

enum SplineType : uint32_t {
    UniformKeys = 0x11, ///< values alone, spread evenly over [0, 1]
    SteppedKeys = 0x111,
    LinearKeys = 0x211,
};

/// Marks the chunks that describe the file rather than its contents.
inline constexpr uint16_t headerChunkFlag = 0x0800;
inline constexpr uint32_t fileVersion = 0x00060000;
inline constexpr uint32_t entrySignature = 'S' << 24 | 'P' << 16 | 'L' << 8 | 'N';

} // namespace math::spline::format
