/*
 * Holds the fixed table of target layouts and looks them up by id. The layout for the running
 * program is derived from one of its rows at compile time.
 */
#include "datacompile/saver/Platform.h"

#include <iterator>

namespace datacompile {
namespace {

using enum Platform::BaseOrder;
using enum Platform::VirtualTablePlace;
using enum Platform::TailPadding;
using enum std::endian;

// The row for an id is at index id - 1, so rows must stay in id order without gaps. Values follow
// the order of the fields in `Platform`.
constexpr Platform platforms[] = {
    {1, 4, 4, 4, none, little, nowhere, always},
    {2, 8, 4, 4, virtualFirst, little, beforeBases, always},
    {3, 8, 4, 4, declared, little, afterBases, always},
    {4, 8, 4, 4, declared, little, afterBases, always},
    {5, 8, 4, 4, firstVirtualFirst, little, beforeBases, exceptVirtualMembers},
    {6, 4, 4, 4, firstVirtualFirst, little, beforeBases, exceptVirtualMembers},
    {7, 8, 4, 4, virtualFirst, big, beforeBases, always},
    {8, 8, 4, 4, firstVirtualFirst, big, beforeBases, topLevelOnly},
    {9, 8, 4, 4, declared, big, afterBases, exceptVirtualMembers},
    {10, 4, 4, 4, firstVirtualFirst, little, beforeBases, topLevelOnly},
    {11, 8, 4, 4, firstVirtualFirst, little, beforeBases, topLevelOnly},
    {12, 8, 4, 4, firstVirtualFirst, little, beforeBases, topLevelOnly},
};

constexpr Platform runningPlatform = [] {
    Platform platform = platforms[Platform::phoneId - 1];
    // In a 64-bit program this turns the row's 4-byte pointers into 8-byte ones, aligned to 8.
    platform.pointerSize = sizeof(void*);
    platform.virtualAlignment = alignof(void*);
    return platform;
}();

} // namespace

Platform const* Platform::find(uint32_t id) {
    // Testing for 0 first matters, as id - 1 would wrap around.
    return id >= 1 && id <= std::size(platforms) ? &platforms[id - 1] : nullptr;
}

Platform const& Platform::running() {
    return runningPlatform;
}

} // namespace datacompile
