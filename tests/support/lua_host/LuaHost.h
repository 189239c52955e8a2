#pragma once

#include "luax/Native.h"
#include "luax/Table.h"

#include <gtest/gtest.h>

namespace support {

/// Runs the Lua host and the interop manager for the length of a scope.
///
///     support::LuaHost lua(registerLuaBindings);
///     lua.setGlobal("point", &point);
///     EXPECT_TRUE(lua.run("assert(point:id() == 1)"));
class LuaHost {
public:
    using Registration = void (*)(lua_State*);

    /// `registration` runs on each new state. The Lua global `main` is called after it, if it is there.
    explicit LuaHost(Registration registration = nullptr);
    LuaHost(LuaHost const&) = delete;
    LuaHost& operator=(LuaHost const&) = delete;
    ~LuaHost() { stop(); }

    void stop();
    void restart();

    lua_State* state() const { return lua::system::state(); }

    /// A failure carries the error and its traceback.
    testing::AssertionResult run(std::string_view source) const;

    /// The value of a Lua expression.
    luax::Object evaluate(std::string_view expression) const;

    /// Converts as for the result of a bound function.
    template <class T>
    void setGlobal(char const* name, T&& value) const {
        luax::Table(luax::Object(state(), LUA_GLOBALSINDEX))
            .set(name, luax::fromNative(std::forward<T>(value)));
    }

private:
    void _start();

    Registration _registration;
};

} // namespace support
