#pragma once

namespace gm {

inline constexpr char const* logChannel = "gm";

} // namespace gm
