/*
 * Reports an error through the scripts' `logMessage` if possible and through the engine's log
 * otherwise. `onError` first drops quick repeats, then makes the Lua call in protected mode;
 * `Report` carries the message in and the outcome back. An error inside `logMessage` leaves
 * `isLogged` false, which leads to the native log.
 */
#include "lua/system/LuaErrorHandler.h"

#include "debug/lua/Callstack.h"
#include "lua/system/System.h"
#include "ovs/Log.h"
#include "thread/Clock.h"

#include <lua.hpp>

#include <string_view>
#include <utility>

namespace lua::system {
namespace {

constexpr std::string_view outOfMemory = "not enough memory";

struct Report {
    char const* message;
    bool isLogged = false;
};

/// Runs in protected mode, since even pushing the message may fail.
int callLogMessage(lua_State* state) {
    auto& report = *static_cast<Report*>(lua_touserdata(state, 1));
    lua_getglobal(state, "logMessage");
    if (lua_isfunction(state, -1)) {
        lua_pushinteger(state, ovs::MSG_FATAL);
        lua_pushstring(state, report.message);
        lua_call(state, 2, 0);
        report.isLogged = true;
    }
    return 0;
}

} // namespace

bool LuaErrorHandler::_isRepeated(char const* message) {
    constexpr uint64_t pauseMs = 1000;
    constexpr size_t maxRemembered = 100;
    // Bounds the map. Forgetting everything at once means that a recent error may be logged again
    // early.
    if (_lastTimes.size() >= maxRemembered) {
        _lastTimes.clear();
    }
    uint64_t const now = timer::getMilliseconds();
    auto const [last, isNew] = _lastTimes.try_emplace(message, now);
    // A dropped repeat also renews the time. Errors at 0, 600 and 1200 ms are logged once; another
    // at 2300 ms is logged again, 1100 ms after the last.
    return !isNew && now - std::exchange(last->second, now) < pauseMs;
}

void LuaErrorHandler::onError(char const* message) {
    if (_isRepeated(message)) {
        return;
    }
    lua_State* const mainState = state();
    Report report{message};
    if (message != outOfMemory && lua_checkstack(mainState, 2)) {
        int const top = lua_gettop(mainState);
        lua_cpcall(mainState, &callLogMessage, &report);
        // Removes the error value that a failed `lua_cpcall` leaves behind.
        lua_settop(mainState, top);
    }
    if (!report.isLogged) {
        OVS_LOG_FATAL(logChannel) << message;
        debug::lua::logCallstack(true, mainState);
    }
}

} // namespace lua::system
