/*
 * Builds the tables in which bound functions and classes live, using raw stack operations so that
 * metamethods already installed on those tables don't run during registration. Each opener leaves
 * its table on top of the stack, where the next opener or registration expects to find it.
 */
#include "lua/bind/Runtime.h"

namespace lua::bind {

// The name is pushed after the value, so the insert swaps them into the key, value order that
// lua_rawset pops. That push would also shift a relative `table`.
void rawSetField(lua_State* state, int table, std::string_view name) {
    lua_pushlstring(state, name.data(), name.size());
    lua_insert(state, -2);
    lua_rawset(state, table);
}

void pushPrivateTable(lua_State* state, void const* key) {
    lua_pushlightuserdata(state, const_cast<void*>(key));
    lua_rawget(state, LUA_REGISTRYINDEX);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        lua_newtable(state);
        lua_pushlightuserdata(state, const_cast<void*>(key));
        // The rawset pops the key and this copy, so the new table itself stays on top for the
        // caller.
        lua_pushvalue(state, -2);
        lua_rawset(state, LUA_REGISTRYINDEX);
    }
}

} // namespace lua::bind

using lua::bind::rawSetField;

void mwrapper_beginModule(lua_State* state) {
    lua_pushvalue(state, LUA_GLOBALSINDEX);
    lua_pushvalue(state, -1);
    lua_setmetatable(state, -2);
}

void mwrapper_openNamespace(lua_State* state, std::string_view name) {
    int const parent = lua_gettop(state);
    lua_pushlstring(state, name.data(), name.size());
    lua_rawget(state, parent);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        lua_newtable(state);
        lua_newtable(state);
        lua_setmetatable(state, -2);
        lua_pushvalue(state, -1);
        rawSetField(state, parent, name);
    }
}

void mwrapper_openClass(lua_State* state, std::string_view name) {
    int const parent = lua_gettop(state);
    lua_newtable(state);
    lua_pushvalue(state, -1);
    lua_setmetatable(state, -2);
    lua_pushvalue(state, -1);
    rawSetField(state, parent, name);
}

int mwrapper_registerFunction(lua_State* state, std::string_view name, lua_CFunction function) {
    int const table = lua_gettop(state);
    lua_pushcfunction(state, function);
    lua_pushvalue(state, -1);
    rawSetField(state, table, name);
    // luaL_ref pops the second copy of the function, which leaves the table on top again.
    return luaL_ref(state, LUA_REGISTRYINDEX);
}

void mwrapper_registerMetamethod(lua_State* state, std::string_view name, lua_CFunction function,
                                 int upvalues) {
    lua_pushcclosure(state, function, upvalues);
    // Lua's own libraries have no metatables.
    if (!lua_getmetatable(state, -2)) {
        lua_newtable(state);
        lua_pushvalue(state, -1);
        lua_setmetatable(state, -4);
    }
    // The stack becomes table, metatable, closure. The store pops the closure and the last pop the
    // metatable, so the table is back on top.
    lua_insert(state, -2);
    rawSetField(state, lua_gettop(state) - 1, name);
    lua_pop(state, 1);
}
