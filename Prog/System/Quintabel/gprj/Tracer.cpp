/*
 * Writes the log file and serves the commands that steer logging. Lines come by way of the filter,
 * which passes them on to this object as its remote tracer, so channel levels are kept there and
 * not here. The global threshold in `ovs::Log` is a second gate, which the level commands adjust
 * along with the filter.
 */
#include "gprj/Tracer.h"

#include "gprj/LogChannel.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

#include <algorithm>

namespace gprj {

TRACER_BASE::TRACER_BASE(char const* path) : LogTracerFile(path, flushEachLine) {
    _open();
    _filter->setRemoteTracer(this);
}

TRACER_BASE::~TRACER_BASE() {
    // The filter may outlive this object and must not keep a pointer to it.
    _filter->setRemoteTracer(nullptr);
}

gmp::CommandResult TRACER_BASE::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    if (str::equalsI(commandWord, "DebugLevel")) {
        return _setLevel(tokens.getToken(1));
    }
    bool const hasLogWord = str::equalsI(commandWord, "Log");
    // "Log Flush" and a bare "Flush" both give "Flush" here. A lone "Log" stays "Log", matches no
    // action and fails.
    std::string_view const action = hasLogWord && tokens.getCount() > 1 ? tokens.getToken(1) : commandWord;
    if (hasLogWord && str::equalsI(action, "Include")) {
        return _include(tokens.getToken(2), tokens.getToken(3));
    }
    if (str::equalsI(action, "Flush")) {
        flush();
        return gmp::CMD_DONE;
    }
    if (str::equalsI(action, "Stop")) {
        _stop();
        return gmp::CMD_DONE;
    }
    return hasLogWord ? gmp::CMD_FAILED : gmp::CMD_NOT_MINE;
}

gmp::CommandResult TRACER_BASE::_setLevel(char const* levelName) {
    int const level = ovs::Log::levelFromName(levelName);
    if (level == ovs::MSG_NONE) {
        return gmp::CMD_FAILED;
    }
    ovs::Log::setLevel(level);
    _filter->setDefaultLevel(level);
    return gmp::CMD_DONE;
}

gmp::CommandResult TRACER_BASE::_include(char const* module, char const* levelName) {
    int const level = ovs::Log::levelFromName(levelName);
    if (!module || level == ovs::MSG_NONE) {
        return gmp::CMD_FAILED;
    }
    _filter->setModuleLevel(module, level);
    // The threshold is raised if the channel needs more, but never lowered: at 2, a channel level
    // of 4 makes it 4, and one of 1 leaves it at 2.
    ovs::Log::setLevel(std::max(ovs::Log::level(), level));
    return gmp::CMD_DONE;
}

void TRACER_BASE::_stop() {
    // Logged first, while the file can still take the line.
    OVS_LOG_FATAL(logChannel) << "Log Stop command received. Log file closed";
    if (_filter->isRegistered()) {
        ovs::Log::removeTracer(&*_filter);
    }
    _close();
}

} // namespace gprj
