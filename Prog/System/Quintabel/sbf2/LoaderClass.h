#pragma once

#include "cstl/Singleton.h"
#include "gmp/Collection.h"
#include "gmp/Handlers.h"
#include "sbf2/LoaderFast.h"

namespace sbf2 {

/// Knows the loaders that hold a file, without owning them, and serves their commands. The kernel has the one
/// instance. UI thread.
///
///     LoadSbfFile <name> [number]    asks the loader that lists the file to load it; the number is not used
///     UnLoadSbfFile <name>
///     ImporterProfiler on|1|off|0
class LOADER_CLASS final : public cstl::Singleton<LOADER_CLASS>, private gmp::HDL_CMD_MANAGER {
public:
    enum FindFlags { ByPrimaryPath = 1, ByFileName = 2, ByAnyName = ByPrimaryPath | ByFileName };

    explicit LOADER_CLASS(size_t capacity);
    ~LOADER_CLASS() override;

    /// Ignores case. A match also sets `fileId`, which is 0 for a primary path.
    SBF_LOADER_FAST* FindLoader(char const* name, uint8_t& fileId, int flags = ByAnyName) const;

private:
    friend _SBF_LOADER_FAST_IMP;

    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;
    bool _request(char const* name, SBF_RC (SBF_LOADER_FAST::*request)(int)) const;

    gmp::COLLECTION<_SBF_LOADER_FAST_IMP> _loaders;
};

} // namespace sbf2
