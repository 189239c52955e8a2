#pragma once

#include "lua/ErrorHandler.h"

namespace lua::system {

/// Hands errors to the scripts' global `logMessage`, at level Fatal. It writes to the engine's log itself
/// when Lua is out of memory, or when that function is missing or fails.
class LuaErrorHandler final : public ErrorHandler {
public:
    void onError(char const* message) override;
};

} // namespace lua::system
