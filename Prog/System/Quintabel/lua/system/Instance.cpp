/*
 * Runs Lua code in protected mode and sends what goes wrong to the error handler. `runChunk`
 * compiles a source and passes the resulting function to `pcall`, which puts a traceback function
 * beneath it for the length of the call.
 */
#include "lua/system/Instance.h"

#include <lua.hpp>

namespace lua::system {

char const* errorText(lua_State* state) {
    char const* const text = lua_tostring(state, -1);
    return text ? text : "(error object is not a string)";
}

void Instance::getGlobal(char const* name) const {
    lua_getglobal(_state, name);
}

void Instance::pushNumber(float value) const {
    lua_pushnumber(_state, value);
}

void Instance::pushBoolean(bool value) const {
    lua_pushboolean(_state, value);
}

void Instance::pushString(char const* text) const {
    lua_pushstring(_state, text);
}

bool Instance::pcall(lua_State* thread, int argumentCount, int resultCount) const {
    // With the function at 3 and two arguments, the traceback lands at 6, and 6 - 2 - 1 = 3.
    // Inserting it there moves the function to 4; removing it afterwards brings the results down
    // to 3.
    int const handler = _traceback.push(thread) - argumentCount - 1;
    lua_insert(thread, handler);
    bool const succeeded = lua_pcall(thread, argumentCount, resultCount, handler) == 0;
    if (!succeeded) {
        _reportError(thread);
    }
    lua_remove(thread, handler);
    return succeeded;
}

bool Instance::runChunk(std::string_view source, char const* chunkName) const {
    lua_checkstack(_state, LUA_MINSTACK);
    if (luaL_loadbuffer(_state, source.data(), source.size(), chunkName) != 0) {
        _reportError(_state);
        return false;
    }
    return pcall(0, 0);
}

void Instance::_reportError(lua_State* thread) const {
    // The text belongs to the value on the stack, so the pop has to wait until the handler is
    // done.
    _errorHandler.onError(errorText(thread));
    lua_pop(thread, 1);
}

} // namespace lua::system
