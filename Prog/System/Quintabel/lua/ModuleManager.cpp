#include "lua/ModuleManager.h"

#include "cstl/ByteReader.h"
#include "fs/async/FileHandle.h"
#include "lua/bind/Namespace.h"
#include "lua/system/Instance.h"
#include "ovs/Log.h"

namespace lua {

bool ModuleManager::loadAndImport(char const* script, int logFailure) {
    system::Instance const& host = *system::lua_instance;
    lua_State* const state = host.state();
    lua_checkstack(state, LUA_MINSTACK);
    if (!script || !_load(state, script, logFailure != 0)) {
        return false;
    }
    host.getGlobal("loadAndImport");
    host.pushString(script);
    lua_pushvalue(state, -3);
    host.pcall(2, 0);
    lua_pop(state, 1);
    return true;
}

void ModuleManager::registerBindings(lua_State* state) {
    bind::Namespace(state, "lua").function("loadModule", [](char const* script, lua_State* thread) {
        if (!instance()->_load(thread, script, true)) {
            lua_pushnil(thread);
        }
        return bind::Pushed{1};
    });
}

bool ModuleManager::_load(lua_State* state, char const* script, bool logFailure) const {
    std::string const path = _root + '/' + script;
    auto const source = fs::async::readWholeFile(path.c_str());
    if (!source) {
        if (logFailure) {
            OVS_LOG_ERROR(logChannel) << "cannot read script " << path;
        }
        return false;
    }
    std::string const chunkName = '@' + path;
    if (luaL_loadbuffer(state, cstl::asText(*source).data(), source->size(), chunkName.c_str())) {
        if (logFailure) {
            OVS_LOG_ERROR(logChannel) << "cannot compile script " << path << ": " << system::errorText(state);
        }
        lua_pop(state, 1);
        return false;
    }
    return true;
}

} // namespace lua
