#pragma once

namespace swf {

// Log filters tell these apart, also where they differ only in case.
inline constexpr char const* playerLogChannel = "Swf";
inline constexpr char const* characterLogChannel = "swf";
inline constexpr char const* fontLogChannel = "SWF";
inline constexpr char const* textLogChannel = "swf::Text";
inline constexpr char const* managerLogChannel = "FlashManager";
inline constexpr char const* refLogChannel = "FlashRef";

} // namespace swf
