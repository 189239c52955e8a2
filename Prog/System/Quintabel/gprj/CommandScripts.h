#pragma once

#include "gmp/Handlers.h"

#include <vector>

namespace gprj {

/// Runs command scripts: text files of the mount table with one command a line and "#" before a comment line.
/// It also serves the command `Include <path>`, which runs another script. Main thread only.
class CommandScripts final : private gmp::HDL_CMD_MANAGER {
public:
    /// False for a script that can't be read, that is running already or that is one too many. A command that
    /// fails or that nobody knows is logged with its line, and the script goes on.
    bool run(char const* path);

private:
    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;

    /// The scripts that are running, outermost first.
    std::vector<char const*> _running;
    /// How many the outermost one has run, itself included.
    size_t _runCount = 0;
};

} // namespace gprj
