#include "luax/Table.h"

#include "lua/bind/Push.h"
#include "lua/system/Instance.h"
#include "luax/Function.h"
#include "luax/StackGuard.h"
#include "ovs/Log.h"

namespace luax {
namespace {

constexpr char const* logChannel = "luax::Table";

/// Whether the table at `table` lacks the key on top and has metamethods that may answer instead.
bool needsMetamethods(lua_State* state, int table) {
    int const top = lua_gettop(state);
    lua_pushvalue(state, -1);
    lua_rawget(state, table);
    bool const result = lua_isnil(state, -1) && lua_getmetatable(state, table);
    lua_settop(state, top);
    return result;
}

/// Metamethods are scripts' code and may fail, so they run in protected mode. The access is a function of the
/// `count` values on top, which its result replaces.
void runAccess(lua_State* state, lua_CFunction access, int count) {
    // Kept in the registry, because every push of a native function would make a new closure.
    lua_pushlightuserdata(state, reinterpret_cast<void*>(access));
    lua_rawget(state, LUA_REGISTRYINDEX);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        lua_pushcfunction(state, access);
        lua_pushlightuserdata(state, reinterpret_cast<void*>(access));
        lua_pushvalue(state, -2);
        lua_rawset(state, LUA_REGISTRYINDEX);
    }
    lua_insert(state, -count - 1);
    if (!lua::system::lua_instance->pcall(state, count, 1)) {
        lua_pushnil(state);
    }
}

int getField(lua_State* state) {
    lua_gettable(state, 1);
    return 1;
}

int setField(lua_State* state) {
    lua_settable(state, 1);
    return 0;
}

} // namespace

template <class Key>
Object Table::_get(Key key) const {
    if (type() != LUA_TTABLE) {
        return {};
    }
    StackGuard const guard;
    lua_State* const state = guard.state();
    pushTo(state);
    lua::bind::push(state, key);
    if (needsMetamethods(state, lua_gettop(state) - 1)) {
        runAccess(state, &getField, 2);
    } else {
        lua_rawget(state, -2);
    }
    return Object(state, -1);
}

Object Table::get(char const* name) const {
    if (!name) {
        return {};
    }
    detail::setLastName(name);
    return _get(name);
}

Object Table::get(int index) const {
    return _get(index);
}

void Table::set(char const* name, Object const& value) const {
    if (name && type() == LUA_TTABLE) {
        StackGuard const guard;
        pushTo(guard.state());
        lua_pushstring(guard.state(), name);
        value.pushTo(guard.state());
        runAccess(guard.state(), &setField, 3);
    }
}

Object Table::callMethodWith(char const* name, std::span<Object const> arguments) const {
    Object const method = get(name);
    if (method.type() != LUA_TFUNCTION) {
        OVS_LOG_ERROR(logChannel) << "callMethod(" << name << ") failed: object is not a function";
        return {};
    }
    StackGuard const guard;
    lua_State* const state = guard.state();
    // The name may belong to an object that the call destroys.
    lua_pushstring(state, name);
    name = lua_tostring(state, -1);
    method.pushTo(state);
    pushTo(state);
    if (int const status = detail::protectedCall(state, 1, arguments)) {
        char const* const error = lua::system::errorText(state);
        OVS_LOG_ERROR(logChannel) << "callMethod(" << name << ") failed: " << status << ": " << error;
        return {};
    }
    return Object(state, -1);
}

} // namespace luax
