#pragma once

#include <cstdint>

namespace ap {

/// A point has one slot for each kind.
enum class ComponentKind : uint32_t { Physics = 1, Touch, Drawing, Generator, Hit, Trail, Sound };

inline constexpr uint32_t componentKindCount = 7;

/// What a component is: its kind in the high 16 bits, and its subtype in the low ones. Scripts know the
/// numbers, and may pass any other.
enum ComponentCode : uint32_t {
    PP_DUMMY = 0x10001,
    PP_RADIAL,
    PP_TRAIL,
    PP_FOLLOW,
    PP_SHOOT,
    PP_LOOSE,
    PP_SHURIKEN_ATTACK,
    PP_FIXED,
    PP_SLIGHTLY_MOVING,
    PP_SHURIKEN_SHOOT,
    PP_GATHER,
    PP_SHOOT_Z,
    PP_LAST,

    PTT_DUMMY = 0x20001,
    PTT_SPHERE,
    PTT_SPHERE_ERROR,
    PTT_CUTTING,
    PTT_CUTTING_ERROR,
    PTT_LAST,

    PD_FLASH = 0x30001,
    PD_SCALE_FLASH,
    /// Both assets and particles, which scripts count together.
    PD_IN_SCENE,
    PD_COMPLEX = 0x30005,
    PD_LAST,

    PG_WAIT = 0x40001,
    PG_INSTANT,
    PG_LAST,

    PH_DUMMY = 0x50001,
    PH_SHOOT_HIT,
    PH_LAST,

    APT_DUMMY = 0x60001,
    APT_RECT,
    APT_ZTRAIL,
    APT_LAST,

    AP_SOUND = 0x70001,
};

/// Not necessarily one of the seven.
constexpr ComponentKind kindOf(ComponentCode code) {
    return static_cast<ComponentKind>(code >> 16);
}

} // namespace ap
