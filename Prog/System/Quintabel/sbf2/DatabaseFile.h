#pragma once

#include "crt/ext/InitTerm.h"
#include "gmp/Handlers.h"
#include "sbf2/LoaderFast.h"

namespace sbf2 {

/// The kernel's step that keeps the resource file of the setting "DBFile" loaded, if there is such a setting.
/// Files that commands ask of it later are loaded over the following frames.
class DatabaseFile final : public crt::ext::InitTermBase, private gmp::HDL_NEW_FRAME {
public:
    /// Blocks until the file is loaded.
    bool init() override;
    void term() override;

private:
    void OnNewFrame() override;

    SBF_LOADER_FAST _loader;
};

} // namespace sbf2
