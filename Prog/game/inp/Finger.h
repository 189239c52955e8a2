#pragma once

#include <cstdint>

namespace inp {

/// One finger from its press to its release.
///
/// A touch's id is not that: the next finger gets it again, and the mouse always has the same. So whoever
/// remembers a finger from one frame to another remembers this. A finger that comes down later is greater.
using Finger = uint32_t;

/// Smaller than any finger.
inline constexpr Finger noFinger = 0;

} // namespace inp
