/*
 * Calls a Lua function held as an `Object` and gives its single result as another. Errors are
 * logged here and do not pass through the `ErrorHandler`; the caller gets an empty object.
 */
#include "luax/Function.h"

#include "lua/system/Instance.h"
#include "lua/system/System.h"
#include "luax/StackGuard.h"
#include "ovs/Log.h"

#include <lua.hpp>

namespace luax {
namespace {

constexpr char const* logChannel = "luax::Function";

} // namespace

// Expects the function on the stack with `pushed` arguments above it, and adds the rest. Unlike
// `Instance::pcall` it leaves the traceback function beneath the result or error, so clearing the
// stack is up to the caller.
int detail::protectedCall(lua_State* state, int pushed, std::span<Object const> arguments) {
    int const count = static_cast<int>(arguments.size());
    lua_checkstack(state, count + 1);
    int const handler = lua::system::lua_instance->traceback().push(state) - pushed - 1;
    lua_insert(state, handler);
    for (Object const& argument : arguments) {
        argument.pushTo(state);
    }
    return lua_pcall(state, pushed + count, 1, handler);
}

Object Function::callWith(std::span<Object const> arguments) const {
    if (type() != LUA_TFUNCTION) {
        OVS_LOG_ERROR(logChannel) << "call." << arguments.size() << " failed: object is not a function";
        return {};
    }
    StackGuard const guard;
    pushTo(guard.state());
    if (int const status = detail::protectedCall(guard.state(), 0, arguments)) {
        char const* const error = lua::system::errorText(guard.state());
        OVS_LOG_ERROR(logChannel) << "call." << arguments.size() << " failed: " << status << ": " << error;
        return {};
    }
    // The result is built before `guard` is destroyed, while the value is still on the stack.
    return Object(guard.state(), -1);
}

} // namespace luax
