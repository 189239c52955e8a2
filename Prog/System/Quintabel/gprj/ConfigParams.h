#pragma once

#include "cstl/Singleton.h"
#include "gmp/Handlers.h"

#include <string>
#include <vector>

namespace gprj {

/// The kernel's configuration: developer mode, the directory aliases, and the commands that change settings.
/// The kernel owns the one instance. Main thread only.
///
///     Set <name> <value>                     writes a setting; a new one is typed by the look of its value
///     SetEx <name> <folder> [kind] [extra]   adds one more folder to an alias
class CONFIG_PARAMS final : public cstl::Singleton<CONFIG_PARAMS>, private gmp::HDL_CMD_MANAGER {
public:
    explicit CONFIG_PARAMS(ovs::TOKEN_LIST const& commandLine);

    /// Whether "-dev" is on the command line.
    bool IsDevMode() const { return _devMode; }

    /// The folder of the index-th alias with this name (ignoring case) and kind, or null.
    char const* EnumFolder(char const* name, int index, int kind = 0, int* extra = nullptr) const;

private:
    struct Alias {
        std::string name;
        std::string folder;
        int kind;
        int extra;
    };

    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;
    bool _addAlias(ovs::TOKEN_LIST const& tokens);

    bool _devMode;
    std::vector<Alias> _aliases;
};

} // namespace gprj
