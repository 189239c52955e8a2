/*
 * Keeps two Lua functions in registry slots and calls them on request. A script gets a slot's
 * address from `getFunctor`, hands it back to `registerHandler` with a function, and
 * `spikeFunctors` then calls each slot that is set, in order.
 */
#include "game/ui/LuaWrapper.h"

#include "lua/RegistryRef.h"
#include "lua/bind/Arguments.h"
#include "lua/system/System.h"
#include "ovs/Log.h"

#include <iterator>

namespace ui {
namespace {

constexpr char const* logChannel = "functor";

/// They empty by themselves when their state closes.
lua::RegistryRef functors[2];

/// No bound function, since an error must be able to leave it.
int spikeFunctors(lua_State* state) {
    for (unsigned index = 0; index < std::size(functors); ++index) {
        OVS_LOG_REPORT(logChannel) << "spikeFunctors() _do[" << index << "]()";
        if (functors[index].isSet()) {
            functors[index].push(state);
            lua_call(state, 0, 0);
        }
    }
    return 0;
}

int getFunctor(lua_State* state) {
    int const index = lua::bind::Arguments(state, 1, false).integer(0);
    if (index < 0 || index >= std::ssize(functors)) {
        lua_pushnil(state);
        return 1;
    }
    OVS_LOG_REPORT(logChannel) << "returning functor " << index;
    // The slots are static, so the address stays good for as long as a script keeps it.
    lua_pushlightuserdata(state, &functors[index]);
    return 1;
}

int registerHandler(lua_State* state) {
    // The function is on top of the stack and the slot just below it. With fewer than two
    // arguments the slot is null and matches nothing.
    void const* const slot = lua_gettop(state) >= 2 ? lua_touserdata(state, -2) : nullptr;
    for (lua::RegistryRef& functor : functors) {
        // The pointer is only compared, never followed, so one that isn't a slot is ignored.
        if (slot == &functor) {
            functor.setFromTop(state);
        }
    }
    return 0;
}

} // namespace

LuaWrapper::LuaWrapper() {
    if (lua_State* const state = lua::system::state()) {
        lua_register(state, "spikeFunctors", spikeFunctors);
        lua_register(state, "getFunctor", getFunctor);
        lua_register(state, "registerHandler", registerHandler);
    }
}

} // namespace ui
