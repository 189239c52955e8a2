#pragma once

#include "cstl/Singleton.h"

#include <array>
#include <cstddef>

struct lua_State;

namespace debug::lua {

/// Tells where the scripts are. The Lua host owns the one instance. UI thread only.
class DebugInfoManager : public cstl::Singleton<DebugInfoManager> {
public:
    using FunctionName = std::array<char, 96>;

    explicit DebugInfoManager(lua_State* state) : _state(state) {}

    /// The main thread of the running state.
    lua_State* state() const { return _state; }

    /// Writes one line "source(line):name\r\n" for each level of `thread`, by default the main one, innermost
    /// first, until a line does not fit. Returns the length of the text, which is always terminated.
    size_t formatCallstack(char* buffer, size_t size, lua_State* thread = nullptr) const;

    /// "source:line" of the function at `index` of the main thread's stack.
    FunctionName nameOfFunction(int index) const;

private:
    lua_State* _state;
};

} // namespace debug::lua
