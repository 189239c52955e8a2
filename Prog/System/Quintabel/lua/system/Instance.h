#pragma once

#include "lua/ErrorHandler.h"
#include "lua/TracebackRef.h"

#include <string_view>

namespace lua::system {

/// A running Lua state and the handler of its errors. `init` makes the one instance, and `term` ends it.
/// UI thread only.
class Instance {
public:
    /// `state` has its standard libraries open. Neither argument is owned.
    Instance(lua_State* state, ErrorHandler& errorHandler)
        : _state(state), _errorHandler(errorHandler), _traceback(state) {}

    lua_State* state() const { return _state; }
    TracebackRef const& traceback() const { return _traceback; }

    /// These push onto the main thread's stack.
    void getGlobal(char const* name) const;
    void pushNumber(float value) const;
    void pushBoolean(bool value) const;
    void pushString(char const* text) const;

    /// Calls the function that lies below its arguments. On success the results take their place; an error
    /// goes to the error handler with its traceback, leaves nothing on the stack and gives false.
    bool pcall(lua_State* thread, int argumentCount, int resultCount) const;
    bool pcall(int argumentCount, int resultCount) const { return pcall(_state, argumentCount, resultCount); }

    /// Compiles and runs `source`. Errors of both kinds go to the error handler.
    bool runChunk(std::string_view source, char const* chunkName) const;

private:
    /// Reports the error on top of the stack and pops it.
    void _reportError(lua_State* thread) const;

    lua_State* _state;
    ErrorHandler& _errorHandler;
    TracebackRef _traceback;
};

/// The error value on top of the stack as a text, whatever its type.
char const* errorText(lua_State* state);

} // namespace lua::system
