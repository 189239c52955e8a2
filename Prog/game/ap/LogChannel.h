/*
 * Names the log channels that the action point code uses.
 */
#pragma once

namespace ap {

inline constexpr char const* logChannel = "ap";
inline constexpr char const* managerLogChannel = "ap::Manager";

} // namespace ap
