/*
 * Names the log channels that the sound code writes to.
 */
#pragma once

namespace sound2 {

inline constexpr char const* engineChannel = "sound2::SoundEngine";
inline constexpr char const* openAlChannel = "OpenAL";

} // namespace sound2
