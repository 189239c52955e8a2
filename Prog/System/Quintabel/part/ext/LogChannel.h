#pragma once

#include "ovs/Log.h"

namespace part::ext {

inline constexpr char const* logModule = "vfx";

} // namespace part::ext
