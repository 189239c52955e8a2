#include "lua/Prelude.h"

#include "embedded/Main.lua.h"
#include "embedded/Platform.lua.h"
#include "embedded/ScriptEnv.lua.h"
#include "embedded/Threads.lua.h"
#include "embedded/Tickers.lua.h"
#include "embedded/Values.lua.h"
#include "lua/system/Instance.h"
#include "lua/system/System.h"

void setLuaPlatformGlobals() {
    lua::system::lua_instance->runChunk(embedded::Platform_lua, "=Platform.lua");
}

void runLuaPrelude() {
    lua::system::Instance const& host = *lua::system::lua_instance;
    host.runChunk(embedded::Values_lua, "=Values.lua");
    host.runChunk(embedded::Tickers_lua, "=Tickers.lua");
    host.runChunk(embedded::Threads_lua, "=Threads.lua");
    host.runChunk(embedded::ScriptEnv_lua, "=ScriptEnv.lua");
    host.runChunk(embedded::Main_lua, "=Main.lua");
}
