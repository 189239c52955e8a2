#pragma once

struct lua_State;

namespace lua::system {

/// Registers `bitops`, the global functions on handles and addresses, `nullptr`, `color` and `sum`.
void registerHostFunctions(lua_State* state);

} // namespace lua::system
