/*
 * Notes the main stack's height at the start and returns to it at the end.
 */
#include "luax/StackGuard.h"

#include "lua/system/System.h"

#include <lua.hpp>

namespace luax {

StackGuard::StackGuard() : _state(lua::system::state()), _top(lua_gettop(_state)) {
    lua_checkstack(_state, LUA_MINSTACK);
}

StackGuard::~StackGuard() {
    lua_settop(_state, _top);
}

} // namespace luax
