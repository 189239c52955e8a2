/*
 * Holds the channel names for this namespace's log messages.
 */
#pragma once

namespace font3 {

inline constexpr char const* logChannel = "font3";
inline constexpr char const* formatterLogChannel = "TextFormatter";

} // namespace font3
