#pragma once

#include "lua/RegistryRef.h"

namespace lua::wrap {

/// Holds the Lua function that overrides one native method. Scripts make it, as `lua.wrap.Messenger`, and the
/// collector frees it; native objects refer to it through a `MessengerSlot`.
class Messenger {
public:
    system::Ref const& handler() const { return _handler; }

    static void registerBindings(lua_State* state);

private:
    system::Ref _handler;
};

} // namespace lua::wrap
