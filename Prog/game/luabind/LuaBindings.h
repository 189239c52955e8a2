#pragma once

struct lua_State;

/// Registers the whole Lua API, in a fixed order, on the state that the Lua host has just started. The stack
/// is left as it was. The caller then runs the Lua global `main`.
void registerLuaBindings(lua_State* state);
