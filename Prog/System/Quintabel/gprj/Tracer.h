#pragma once

#include "gmp/Handlers.h"
#include "ovs/LogTracerFile.h"
#include "ovs/ext/HandyDebugTracer.h"

namespace gprj {

/// The kernel's log file, which receives the lines that pass the HandyDebugTracer's channel filter, and the
/// commands that steer the log. Each line is written at once, so that the file is complete even when the
/// program hangs or is killed. The word "Log" may be left out before "Flush" and "Stop".
///
///     DebugLevel <level>              the threshold, and the level of every channel without one of its own
///     Log Include <channel> <level>   one channel's level
///     Log Flush                       writes out what is buffered
///     Log Stop                        ends both the file and the debug output
class TRACER_BASE final : public ovs::LogTracerFile, private gmp::HDL_CMD_MANAGER {
public:
    /// With an empty path there is no file, only the debug output.
    explicit TRACER_BASE(char const* path);
    ~TRACER_BASE() override;

private:
    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;

    gmp::CommandResult _setLevel(char const* levelName);
    gmp::CommandResult _include(char const* module, char const* levelName);
    void _stop();

    crt::ComponentUse<ovs::ext::HandyDebugTracer> _filter;
};

} // namespace gprj
