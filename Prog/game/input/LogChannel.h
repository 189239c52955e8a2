/*
 * Gives the input code one shared name for its logging.
 */
#pragma once

#include "ovs/Log.h"

namespace input {

inline constexpr char const* logChannel = "input";

} // namespace input
