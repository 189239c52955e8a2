#pragma once

#include "lua/RegistryRef.h"

namespace lua {

/// The function `debug.traceback` as it was at the state's start, whatever scripts do to the `debug` table.
class TracebackRef {
public:
    TracebackRef() = default;
    explicit TracebackRef(lua_State* state);

    /// Pushes the function and returns its stack index, for use as the message handler of `lua_pcall`.
    int push(lua_State* state) const;

private:
    RegistryRef _function;
};

} // namespace lua
