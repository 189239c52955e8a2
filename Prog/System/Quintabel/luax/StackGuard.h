#pragma once

struct lua_State;

namespace luax {

/// Gives a scope some room on the main thread's stack, and restores the stack's height when the scope ends.
/// The Lua host must be running.
class StackGuard {
public:
    StackGuard();
    StackGuard(StackGuard const&) = delete;
    StackGuard& operator=(StackGuard const&) = delete;
    ~StackGuard();

    lua_State* state() const { return _state; }

private:
    lua_State* _state;
    int _top;
};

} // namespace luax
