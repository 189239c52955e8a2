/*
 * Gives the net::rpc code one channel name for its log messages.
 */
#pragma once

#include "ovs/Log.h"

namespace net::rpc {

inline constexpr char const* logChannel = "net::rpc";

} // namespace net::rpc
