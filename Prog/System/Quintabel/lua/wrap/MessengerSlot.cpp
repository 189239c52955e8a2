/*
 * Connects native overrides with the scripts' class system: it names the messenger properties and
 * asks the Lua function `EventsHandler.defineOverridable` to build the class that scripts derive
 * from.
 */
#include "lua/wrap/MessengerSlot.h"

#include "lua/bind/Class.h"
#include "ovs/Log.h"

#include <string>

namespace lua::wrap {
namespace {

void pushNames(lua_State* state, std::initializer_list<char const*> names) {
    lua_createtable(state, static_cast<int>(names.size()), 0);
    int count = 0;
    for (char const* name : names) {
        lua_pushstring(state, name);
        // The table is at -2 because the name lies on top; `lua_rawseti` pops the name. Indices
        // start at 1, as Lua arrays do.
        lua_rawseti(state, -2, ++count);
    }
}

} // namespace

void MessengerSlot::_logMissingHandler(char const* method) {
    OVS_LOG_FATAL(logChannel) << "no overload in lua for method " << method
                              << " declared 'pure' in .lvc file!";
}

// The method "OnTimer" becomes the property `_luawrap_OnTimerMessenger`, spelled like the C++
// member.
void detail::addMessengerField(bind::ClassScope& scope, std::string_view method, lua_CFunction getter,
                               lua_CFunction setter) {
    scope.addProperty("_luawrap_" + std::string(method) + "Messenger", getter, setter);
}

void defineScriptClass(lua_State* state, std::string_view path, std::initializer_list<char const*> methods,
                       std::initializer_list<char const*> forwarded) {
    lua_checkstack(state, LUA_MINSTACK);
    lua_getglobal(state, "EventsHandler");
    // This lookup is outside the protected call, so the global `EventsHandler` must exist by now.
    // An error in the function itself goes to the error handler.
    lua_getfield(state, -1, "defineOverridable");
    lua_remove(state, -2);
    lua_pushlstring(state, path.data(), path.size());
    pushNames(state, methods);
    pushNames(state, forwarded);
    system::lua_instance->pcall(state, 3, 0);
}

} // namespace lua::wrap
