#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

/// The older of the engine's two ways to store live objects: they are described field by field and written in
/// the layout of a target compiler, for `fs::object_loader::Loader` to build in place. The game uses data
/// images instead.
namespace fs::object_saver {

enum class FieldKind : uint32_t {
    Bool,
    Char,
    WideChar,
    Short,
    Int,
    Long,
    Enum,
    LongLong,
    Double,
    Float,
    Vector2,
    Vector3
};

inline constexpr size_t fieldKindCount = 12;

using PerFieldKind = std::array<uint32_t, fieldKindCount>;

/// How a target's compiler lays out objects.
struct PlatformInfo {
    uint32_t sizeOf(FieldKind kind) const { return fieldSizes[static_cast<size_t>(kind)]; }
    uint32_t alignmentOf(FieldKind kind) const { return fieldAlignments[static_cast<size_t>(kind)]; }

    bool hasOtherByteOrder;
    PerFieldKind fieldSizes;
    PerFieldKind fieldAlignments;
    uint32_t pointerSize;
    /// Also the least alignment of a base with a virtual table.
    uint32_t pointerAlignment;
    /// The alignment of an aggregate before its fields raise it.
    uint32_t aggregateAlignment;
    uint32_t virtualTableSize;
};

inline constexpr PlatformInfo platformInfoMSCWin32 = {
    .hasOtherByteOrder = false,
    .fieldSizes = {1, 1, 2, 2, 4, 4, 4, 8, 8, 4, 8, 12},
    .fieldAlignments = {1, 1, 2, 2, 4, 4, 4, 8, 8, 4, 4, 4},
    .pointerSize = 4,
    .pointerAlignment = 4,
    .aggregateAlignment = 1,
    .virtualTableSize = 4,
};

/// The sizes of the live values, on both of our targets.
inline constexpr PerFieldKind _fieldSizeCurrentPlatform = {1, 1, 4, 2, 4, 4, 4, 8, 8, 4, 8, 12};

} // namespace fs::object_saver
