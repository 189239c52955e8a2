/*
 * Starts, drives and stops the game's Lua state. The state is built in the order host, debugger,
 * bindings, interop, reloader, as in the start-up list, and `restartScripts` takes it down in
 * reverse before it builds it again. Calls on globals go through `InteropManager` and so need it
 * to exist; the bindings come before it and talk to the host directly.
 */
#include "game/velmora/Scripts.h"

#include "game/gm/Application.h"
#include "game/gm/LoadingScreen.h"
#include "game/gm/LogChannel.h"
#include "game/luabind/LuaBindings.h"
#include "game/reloader/ScriptReloader.h"
#include "game/social/Facebook.h"
#include "gprj/Language.h"
#include "lua/ModuleManager.h"
#include "lua/debugger/Host.h"
#include "lua/system/Instance.h"
#include "lua/system/System.h"
#include "luax/Function.h"
#include "luax/InteropManager.h"
#include "luax/Table.h"
#include "shell/Main.h"

namespace gm {
namespace {

constexpr char const* scriptRoot = "/scripts";

void stopScripts() {
    // The callbacks and the script's own shutdown need the living state, so they come before the
    // singletons and `lua::system::term`.
    social::Facebook::instance()->resetLuaCallbacks();
    callScriptShutdown();
    loadingScreenEnd();
    lua::ScriptReloader::destroyInstance();
    luax::InteropManager::destroyInstance();
    lua::debugger::Host::destroyInstance();
    lua::system::term();
    gprj::LANGUAGE_IO::unloadTables();
}

} // namespace

bool startLuaHost() {
    return lua::system::init(scriptRoot, lua::defaultHeapBytes);
}

void initLuaBindings() {
    lua::system::Instance const& host = *lua::system::lua_instance;
    registerLuaBindings(host.state());
    // Interop doesn't exist yet at this step, so `main` is fetched and called on the host itself,
    // with no arguments and no results.
    host.getGlobal("main");
    host.pcall(0, 0);
}

void setTestMenuName(char const* name) {
    luax::InteropManager::getGlobal("_G").toTable().set("testMenuName", luax::Object(name));
}

bool runStartupScript() {
    return lua::ModuleManager::instance()->loadAndImport(getApp()->getStartupScript(), 1);
}

void callScriptShutdown() {
    if (luax::Function const shutdown = luax::InteropManager::getGlobal("shutdown").toFunction()) {
        shutdown.call();
    }
}

bool restartScripts() {
    stopScripts();
    if (!startLuaHost()) {
        // The old state is already gone here, so there is nothing to go back to.
        OVS_LOG_FATAL(logChannel) << "the Lua host did not start again";
        return false;
    }
    lua::debugger::Host::createInstance();
    initLuaBindings();
    luax::InteropManager::createInstance();
    lua::ScriptReloader::createInstance();
    runStartupScript();
    crt::ext::main::restartFrameClock();
    return true;
}

} // namespace gm
