/*
 * Gives the log messages of the asynchronous file code one shared channel name.
 */
#pragma once

#include "ovs/Log.h"

namespace fs::async {

inline constexpr char logChannel[] = "fs::async";

} // namespace fs::async
