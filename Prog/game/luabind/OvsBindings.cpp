/*
 * Connects Lua to the ovs application layer: its command line, data folder, failure reports, exit
 * and log. Scripts start from the App variable and get the argument list through getCommandLine.
 * The wrappers turn missing values into plain results and filter log levels before calling the
 * library. The two log functions and OVS_MAX_PATH become globals instead of members of ovs.
 */
#include "lua/bind/Namespace.h"
#include "ovs/Application.h"
#include "ovs/Log.h"
#include "ovs/Path.h"

using namespace lua::bind;
using ovs::APPLICATION;
using ovs::TOKEN_LIST;

namespace {

/// Info and Debug from scripts are never logged.
bool isLogged(int level) {
    // The range is tested first, so isEnabled is asked only about levels from MSG_FATAL to
    // MSG_REPORT, whatever number a script passes.
    return level >= ovs::MSG_FATAL && level <= ovs::MSG_REPORT && ovs::Log::isEnabled(level);
}

void wioLog(int level, char const* text) {
    if (isLogged(level)) {
        // The text is an argument and not the format, so a percent sign in it is printed as it
        // stands.
        ovs::logF(level, "%s", text);
    }
}

void ovsLogFileLine(char const* file, int line, int level, char const* channel, char const* text) {
    if (isLogged(level)) {
        ovs::LogMsgBody message(level, channel, file, line);
        message.stream() << text;
        ovs::Log::trace(message);
    }
}

bool findArg(TOKEN_LIST const& self, char const* text) {
    // An empty text matches nothing. Index 0 is a valid hit, hence the comparison with >= 0. The
    // first character is read at once, so text must not be null here or in findNextArg.
    return *text && self.findToken(text) >= 0;
}

char const* findNextArg(TOKEN_LIST const& self, char const* text) {
    return *text ? self.getTokenAfter(text) : nullptr;
}

// The kind has no effect on the result. A nil file or condition becomes an empty string, while the
// message is passed on unchanged.
bool raiseDecision(APPLICATION& self, int /*kind*/, char const* file, int line, char const* condition,
                   char const* message) {
    return self.reportAssertion(file ? file : "", line, condition ? condition : "", message);
}

TOKEN_LIST const* getCommandLine(APPLICATION const& self) {
    // The command line is handed out only once the application is initialized; before that the
    // result is null.
    return self.isInitialized() ? &self.getCommandLine() : nullptr;
}

char const* getAppFolder(APPLICATION const& self) {
    // Without a data directory the current directory stands in, so the result is never null.
    return self.getDataDirectory() ? self.getDataDirectory() : ".";
}

} // namespace

void registerOvsBindings(lua_State* state) {
    Namespace space(state, "ovs");
    space.variable<&ovs::App>("App")
        .constant("MSG_FATAL", ovs::MSG_FATAL)
        .constant("MSG_CRITICAL", ovs::MSG_CRITICAL)
        .constant("MSG_ERROR", ovs::MSG_ERROR)
        .constant("MSG_WARNING", ovs::MSG_WARNING)
        .constant("MSG_REPORT", ovs::MSG_REPORT)
        .constant("MSG_INFO", ovs::MSG_INFO)
        .constant("MSG_DEBUG", ovs::MSG_DEBUG)
        .constant("MSG_LOG_MAX", ovs::MSG_NONE)
        .constant("MSG_LOG_DEFAULT_LEVEL", ovs::MSG_FATAL);

    space.beginClass<TOKEN_LIST>("COMMAND_LINE")
        .method<&TOKEN_LIST::getCount>("GetNArg")
        .method("GetArg", [](TOKEN_LIST const& self, int index) { return self.getToken(index); })
        .method<&findArg>("FindArg")
        .method<&findNextArg>("FindNextArg");

    // Some script names differ from what they call: GetMsgTitle returns the company name, and
    // ShowFailMessage runs printFatalError.
    space.beginClass<APPLICATION>("APPLICATION")
        .method<&APPLICATION::getCompanyName>("GetMsgTitle")
        .method<&raiseDecision, NilAllowed>("RaiseDecision")
        .method<&APPLICATION::printFatalError>("ShowFailMessage")
        .method<&getCommandLine>("getCommandLine")
        .method<&getAppFolder>("GetAppFolder")
        .method<&APPLICATION::exit>("Exit");

    Namespace(state)
        .function<&wioLog>("wioLog")
        .function<&ovsLogFileLine, NilAllowed>("ovsLogFileLine")
        .constant("OVS_MAX_PATH", ovsMaxPath);
}
