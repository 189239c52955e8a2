/*
 * Catches script errors through a Lua hook, turns the error value into text, logs it, tries to
 * send it with the player's id and the build's data, and aborts. Control doesn't return to the
 * script, whether the sending works or not.
 */
#include "game/bugReport/BugReport.h"

#include "game/bugReport/BuildInfo.h"
#include "game/net/http/AsyncSendQueue.h"
#include "game/net/proto/Service.h"
#include "game/propertyStorage/StorageManager.h"
#include "game/utils/Settings.h"
#include "gmp/Handlers.h"
#include "lua/bind/Arguments.h"
#include "lua/system/System.h"
#include "ovs/Log.h"
#include "protocol/bug_report.pb.h"

#include <cstdlib>
#include <ctime>

namespace bugReport {
namespace {

constexpr char const* logChannel = "bugReport";

bug_report::crashReport makeReport(std::string const& text) {
    bug_report::crashReport report;
    auto* const properties = propertyStorage::StorageManager::instance();
    // Without the storage, or without the property, the report goes out with no player id.
    if (char const* const playerId = properties ? properties->getProperty("GUID") : nullptr) {
        report.set_playerid(playerId);
    }
    report.set_timestamp(std::time(nullptr));
    report.set_crashlog(text);
    report.set_buildversion(getBuildVersion());
    report.set_log(getLog());
    if (std::string const patchVersion = getPatchVersion(); !patchVersion.empty()) {
        report.set_patchversion(patchVersion);
    }
    return report;
}

bool send(std::string const& text) {
    std::string const host = utils::textSetting(SERVER_URL);
    auto* const queue = net::http::AsyncSendQueue::instance();
    // Counts as a failed send, which the caller logs before it ends the process.
    if (host.empty() || !queue) {
        return false;
    }
    // Neither the calls before ours nor a silent server may hold up the end.
    queue->setHurried(true);
    net::proto::Service service(host.c_str(), utils::integerSetting(SERVER_PORT, defaultServerPort),
                                "BugReport");
    service.setMaxAttempts(net::proto::Service::dialogAttempt);
    bug_report::crashReport const report = makeReport(text);
    return service.rpcProcCall(&report, "sendBugReport");
}

void flushLog() {
    gmp::dispatchCommand("Log Flush");
}

} // namespace

void sendBugReport(std::string const& text) {
    OVS_LOG_FATAL(logChannel) << text;
    // The user may well kill a game that hangs in the call.
    flushLog();

    // Scripts go on behind the connection-lost dialog, and may fail again.
    static bool isSending = false;
    // The first call finds false and sends. A failure during that send finds true, skips the
    // sending and goes straight on to the abort, so the reports can't nest any deeper.
    if (std::exchange(isSending, true) || !send(text)) {
        OVS_LOG_ERROR(logChannel) << "couldn't send crashLog to server";
    }
    // The outcome of the sending was logged after the first flush, and the abort could lose it.
    flushLog();
    crashCpp();
}

void crashCpp() {
    std::abort();
}

bool initLuaCrashCallback() {
    return lua_sethook(lua::system::state(), luaHookCallback, LUA_MASKERROR, 0) != 0;
}

void termLuaCrashCallback() {
    // Without a state there is no hook to take away.
    if (lua_State* const state = lua::system::state()) {
        lua_sethook(state, nullptr, 0, 0);
    }
}

void luaHookCallback(lua_State* state, lua_Debug*) {
    // Strings and numbers have a text. For a table or nil this is null, and the type is reported
    // instead, as in "error value of type table". The call inside doesn't return, so one report is
    // made.
    if (char const* const text = lua_tostring(state, -1)) {
        sendBugReport(text);
    }
    sendBugReport(std::string("error value of type ") + lua_typename(state, lua_type(state, -1)));
}

} // namespace bugReport
