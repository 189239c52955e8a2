#pragma once

#include <lua.hpp>

#include <string_view>

// The stack operations from which namespace and class tables are built. Bindings use them through
// "lua/bind/Namespace.h".

/// The registry reference of the class table of `T` in the running state, or LUA_NOREF while there is none.
template <class T>
struct mwrapper_classRef {
    static inline constinit int _classRef = LUA_NOREF;
};

/// Pushes the globals table, having made it its own metatable.
void mwrapper_beginModule(lua_State* state);

/// Pushes the field `name` of the table on top. A missing one is made: a table with an empty metatable.
void mwrapper_openNamespace(lua_State* state, std::string_view name);

/// Pushes a new table that is its own metatable, and stores it as `name` in the table that was on top.
void mwrapper_openClass(lua_State* state, std::string_view name);

/// Stores the function in the table on top, and returns a registry reference to it.
int mwrapper_registerFunction(lua_State* state, std::string_view name, lua_CFunction function);

/// Stores the function in the metatable of the table on top, made if need be, as a closure over the
/// `upvalues` values above that table, which it pops.
void mwrapper_registerMetamethod(lua_State* state, std::string_view name, lua_CFunction function,
                                 int upvalues = 0);

namespace lua::bind {

/// Stores the top value in the table at the absolute index `table`, without metamethods, and pops it.
void rawSetField(lua_State* state, int table, std::string_view name);

/// Pushes the registry's table for the address `key`, making it on first use.
void pushPrivateTable(lua_State* state, void const* key);

} // namespace lua::bind
