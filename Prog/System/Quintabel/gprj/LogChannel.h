#pragma once

namespace gprj {

inline constexpr char const* logChannel = "GamePrj:Kernel";

} // namespace gprj
