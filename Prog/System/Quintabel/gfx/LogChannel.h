#pragma once

namespace gfx {

inline constexpr char const* logChannel = "gfx";

} // namespace gfx
