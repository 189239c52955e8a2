/*
 * Brings up a Lua state in a fixed order: bindings first, then the script's `main`, then the
 * interop manager; stopping takes down the manager before the state. Source text runs as one
 * protected chunk, and its error text becomes a test failure.
 */
#include "tests/support/lua_host/LuaHost.h"

#include "lua/system/Instance.h"
#include "luax/Function.h"
#include "luax/InteropManager.h"

namespace support {
namespace {

constexpr unsigned heapBytes = 20 * 1024 * 1024;

/// Leaves the result or the error on top.
bool runSource(lua_State* state, std::string_view source) {
    // A compile error skips the call, so its message stays on top just as a run-time error's
    // would.
    return luaL_loadbuffer(state, source.data(), source.size(), "=test") == 0 &&
           luax::detail::protectedCall(state, 0, {}) == 0;
}

} // namespace

LuaHost::LuaHost(Registration registration) : _registration(registration) {
    _start();
}

void LuaHost::_start() {
    // ASSERT_TRUE returns from the function, so after a failed start neither the registration nor
    // `main` runs.
    ASSERT_TRUE(lua::system::init("/scripts", heapBytes));
    if (_registration) {
        _registration(state());
        EXPECT_EQ(lua_gettop(state()), 0) << "the registration left something on the stack";
    }
    EXPECT_TRUE(run("if main then main() end"));
    luax::InteropManager::createInstance();
}

void LuaHost::stop() {
    luax::InteropManager::destroyInstance();
    lua::system::term();
}

void LuaHost::restart() {
    stop();
    _start();
}

testing::AssertionResult LuaHost::run(std::string_view source) const {
    luax::StackGuard const guard;
    if (!runSource(state(), source)) {
        return testing::AssertionFailure() << lua::system::errorText(state());
    }
    return testing::AssertionSuccess();
}

luax::Object LuaHost::evaluate(std::string_view expression) const {
    luax::StackGuard const guard;
    if (!runSource(state(), "return " + std::string(expression))) {
        ADD_FAILURE() << lua::system::errorText(state());
        return {};
    }
    // The object is made from the stack's top value before the guard's destructor runs.
    return luax::Object(state(), -1);
}

} // namespace support
