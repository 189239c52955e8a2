#pragma once

#include "con/System.h"
#include "gmp/Handlers.h"

namespace con::game {

/// The game's part of the connection system: it owns the registry, and carries out two commands of the
/// kernel.
///
///     NetCfg NAME FILE    the network's name, and the file that holds its key
///     WpaKey KEY          accepted and ignored
class System final : public cstl::Singleton<System>, public gmp::HDL_CMD_MANAGER {
public:
    System();

    char const* networkName() const { return _networkName; }

    /// A secret: never log it.
    char const* networkKey() const { return _networkKey; }

private:
    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;
    bool _configure(char const* name, char const* keyPath);

    cstl::ScopedSingleton<con::System> _registry;
    char _networkName[256] = {};
    char _networkKey[32] = {};
};

} // namespace con::game
