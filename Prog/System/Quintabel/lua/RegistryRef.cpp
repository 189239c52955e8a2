#include "lua/RegistryRef.h"

#include "lua/system/System.h"

#include <lua.hpp>

namespace lua {
namespace {

/// The main thread may be deep inside a call that has used up its guaranteed slots.
lua_State* stateWithRoom() {
    lua_State* const state = system::state();
    lua_checkstack(state, 2);
    return state;
}

} // namespace

RegistryRef::RegistryRef(RegistryRef const& other) {
    if (other.isSet()) {
        lua_State* const state = stateWithRoom();
        other.push(state);
        setFromTop(state);
    }
}

void RegistryRef::setFromTop(lua_State* state) {
    static_assert(none == LUA_NOREF);
    int const ref = luaL_ref(state, LUA_REGISTRYINDEX);
    release();
    _ref = ref == LUA_REFNIL ? none : ref;
    _serial = system::stateSerial();
}

void RegistryRef::push(lua_State* state) const {
    isSet() ? lua_rawgeti(state, LUA_REGISTRYINDEX, _ref) : lua_pushnil(state);
}

void RegistryRef::release() {
    if (isSet()) {
        luaL_unref(stateWithRoom(), LUA_REGISTRYINDEX, _ref);
    }
    _ref = none;
}

bool RegistryRef::isSet() const {
    return _ref != none && _serial == system::stateSerial();
}

} // namespace lua
