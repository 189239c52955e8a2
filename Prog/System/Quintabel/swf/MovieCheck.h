#pragma once

#include <cstdint>

namespace swf {

struct FlashInstanceCreationData;

/// Far beyond any real movie. They bound the stack, the time and the memory that a file can make the player
/// take.
inline constexpr uint32_t maxNesting = 256;
inline constexpr uint32_t maxPlacementsPerFrame = 1 << 18;
inline constexpr uint32_t maxStateSize = 1 << 22;

/// What makes a freshly built movie unfit for playing, or null. Its pointers have been checked by type.
char const* findMovieProblem(FlashInstanceCreationData const& data);

} // namespace swf
