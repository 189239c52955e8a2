#pragma once

#include <string>

struct lua_Debug;
struct lua_State;

/// The game's last act when a script fails. UI thread only.
namespace bugReport {

/// The settings that name the report server. Without a host nothing is sent.
inline constexpr char const* SERVER_URL = "BugReportServer";
inline constexpr char const* SERVER_PORT = "BugReportPort";
inline constexpr int defaultServerPort = 80;

/// Logs the text, sends it if the network has started, and ends the process abnormally.
[[noreturn]] void sendBugReport(std::string const& text);

/// Ends the process abnormally, without a word.
[[noreturn]] void crashCpp();

/// From here on a runtime error in the present Lua state, or in a coroutine that it makes, is reported, even
/// inside a protected call. The state of a restart is not watched.
bool initLuaCrashCallback();
void termLuaCrashCallback();

/// Reports the error value on top of the stack.
[[noreturn]] void luaHookCallback(lua_State* state, lua_Debug*);

} // namespace bugReport
