/*
 * Gives the log channel under which the emitter library reports.
 */
#pragma once

#include "ovs/Log.h"

namespace part::ext {

inline constexpr char const* logChannel = "vfx";

} // namespace part::ext
