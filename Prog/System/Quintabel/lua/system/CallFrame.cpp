/*
 * Wraps one protected call in a stretch of the main thread's stack that starts above `_base`. The
 * function lies at `_base + 1` with its arguments above it, and the results later take the same
 * place.
 */
#include "lua/system/CallFrame.h"

#include "debug/lua/DebugInfoManager.h"
#include "trace/Tracer.h"

namespace lua::system {

CallFrame::CallFrame(Instance const& instance, Ref const& function)
    : _instance(instance), _base(lua_gettop(instance.state())) {
    lua_checkstack(instance.state(), LUA_MINSTACK);
    function.push(instance.state());
}

CallFrame::~CallFrame() {
    lua_settop(_instance.state(), _base);
}

bool CallFrame::call(int resultCount) {
    using debug::lua::DebugInfoManager;
    lua_State* const state = _instance.state();
    // With a base of 5 the function is at 6; two arguments bring the top to 8, and 8 - 5 - 1 = 2.
    int const argumentCount = lua_gettop(state) - _base - 1;
    if (!tq::Recorder::current() || !DebugInfoManager::instance()) [[likely]] {
        return _instance.pcall(argumentCount, resultCount);
    }
    // The name has to be read before the call, which takes the function off the stack.
    tq::trace::NamedScope const scope(DebugInfoManager::instance()->nameOfFunction(_base + 1).data());
    return _instance.pcall(argumentCount, resultCount);
}

float CallFrame::numberResult() const {
    return lua_tonumber(_instance.state(), _base + 1);
}

} // namespace lua::system
