#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>

namespace datacompile {

/// How a target's compiler lays out objects.
struct Platform {
    enum class BaseOrder : uint32_t { none = 1, virtualFirst, declared, firstVirtualFirst };
    enum class VirtualTablePlace : uint32_t { nowhere, beforeBases, afterBases };
    enum class TailPadding : uint32_t { always = 1, exceptVirtualMembers, topLevelOnly };

    static constexpr uint32_t phoneId = 12;

    /// Ids run from 1 to 12; null for any other.
    static Platform const* find(uint32_t id);

    /// The phone's description, with pointers as wide as this program's.
    static Platform const& running();

    uint32_t pointerAlignment() const { return std::min(largestAlignment, pointerSize); }

    uint32_t id;
    uint32_t largestAlignment;
    /// Of a virtual-table pointer, and of any other.
    uint32_t pointerSize;
    /// The least alignment of an object with a virtual table.
    uint32_t virtualAlignment;
    BaseOrder baseOrder;
    std::endian byteOrder;
    VirtualTablePlace virtualTablePlace;
    TailPadding tailPadding;
};

} // namespace datacompile
