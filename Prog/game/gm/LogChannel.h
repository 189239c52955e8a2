#pragma once

namespace gm {

inline constexpr char const* logModule = "gm";

} // namespace gm
