#include "lua/TracebackRef.h"

#include <lua.hpp>

namespace lua {

TracebackRef::TracebackRef(lua_State* state) {
    lua_getglobal(state, LUA_DBLIBNAME);
    lua_getfield(state, -1, "traceback");
    _function.setFromTop(state);
    lua_pop(state, 1);
}

int TracebackRef::push(lua_State* state) const {
    _function.push(state);
    return lua_gettop(state);
}

} // namespace lua
