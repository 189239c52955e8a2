#pragma once

/// The moments in the life of the game's Lua state.
namespace gm {

bool startLuaHost();

/// Registers the Lua API and calls the Lua global `main`.
void initLuaBindings();

/// Sets the Lua global `testMenuName`.
void setTestMenuName(char const* name);

/// False, and logged, when the script can't be loaded.
bool runStartupScript();

/// Calls the Lua global `shutdown`, if there is one.
void callScriptShutdown();

/// Replaces the Lua state with a new one and runs the start-up script in it. False when the host didn't start
/// again; the game can't go on then.
bool restartScripts();

} // namespace gm
