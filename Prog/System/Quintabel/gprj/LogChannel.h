#pragma once

namespace gprj {

inline constexpr char const* logModule = "GamePrj:Kernel";

} // namespace gprj
