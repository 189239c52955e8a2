#pragma once

struct lua_State;

namespace debug::lua {

/// Logs the call stack of `thread`, by default the main one, on the channel "debug.lua": as an error whatever
/// the threshold, or as an ordinary report.
void logCallstack(bool asError = false, lua_State* thread = nullptr);

} // namespace debug::lua
