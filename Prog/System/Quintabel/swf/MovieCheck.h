#pragma once

#include <cstdint>

namespace swf {

struct FlashInstanceCreationData;

/// Far beyond any real movie. They bound the stack, the time and the memory that a file can make the player
/// take.
inline constexpr uint32_t maxNesting = 256;
/// Placements, triangles and the letters that texts start with, also those of the movies in the frame.
inline constexpr uint32_t maxPartsPerFrame = 1 << 18;
/// Of all frames. They may share their lists, so a small file can have many.
inline constexpr uint32_t maxPlacements = 1 << 22;
inline constexpr uint32_t maxStateSize = 1 << 22;

/// What makes a freshly built movie unfit for playing, or null. Its pointers have been checked by type.
char const* findMovieProblem(FlashInstanceCreationData const& data);

} // namespace swf
