#pragma once

#include "gmp/Handlers.h"

#include <string>

namespace sbf2 {
class SBF_LOADER_FAST;
}

namespace gprj {

/// Base of a scene loader, which the kernel's "Map" command and the scripts reach through `pLoaderAddress`.
/// The game builds its scenes in Lua and has none. Main thread only.
class LOADER : public gmp::HDL_TIMER {
public:
    ~LOADER() override;

    virtual bool LoadScene(char const* name, char const* parameters) = 0;
    /// Drops the loaded scene at once; answers whether that worked.
    virtual bool ForceUnloader() = 0;

    /// Null while no scene is loaded.
    sbf2::SBF_LOADER_FAST* GetSBFLoader() const { return _sbfLoader; }
    char const* GetFullName() const { return _fullName.c_str(); }

protected:
    sbf2::SBF_LOADER_FAST* _sbfLoader = nullptr;
    std::string _fullName;
};

/// Null unless somebody sets it; a loader that dies clears it.
extern LOADER* pLoaderAddress;

/// Serves `Map <name> [parameters]`, which fails while there is no loader.
class MapCommand final : private gmp::HDL_CMD_MANAGER {
public:
    static bool load(char const* name, char const* parameters);

private:
    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;
};

} // namespace gprj
