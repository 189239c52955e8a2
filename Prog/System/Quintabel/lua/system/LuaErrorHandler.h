#pragma once

#include "lua/ErrorHandler.h"

#include <cstdint>
#include <map>
#include <string>

namespace lua::system {

/// Hands errors to the scripts' global `logMessage`, at level Fatal. It writes to the engine's log itself
/// when Lua is out of memory, or when that function is missing or fails. What a callback does wrong in every
/// frame is logged once: the same error counts again only after a second without it.
class LuaErrorHandler final : public ErrorHandler {
public:
    void onError(char const* message) override;

private:
    bool _isRepeated(char const* message);

    /// When each of the latest errors last came.
    std::map<std::string, uint64_t> _lastTimes;
};

} // namespace lua::system
