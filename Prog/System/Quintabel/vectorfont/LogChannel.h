/*
 * Names the log channel on which the glyph cache reports errors.
 */
#pragma once

namespace vectorfont {

inline constexpr char const* fontLogChannel = "vectorfont::Font";

} // namespace vectorfont
