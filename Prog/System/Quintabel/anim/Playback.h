#pragma once

#include <cstdint>

namespace anim {

/// How a range of time is played. Without any, forward and once.
enum PlaybackFlags : uint32_t { PlayBackward = 1, PlayLooping = 2 };

/// Times and weights that differ by less than this count as equal.
inline constexpr float tolerance = 0.0001f;

} // namespace anim
