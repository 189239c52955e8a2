#pragma once

#include "gmp/Handlers.h"

namespace gmd {

class RenderSets;

/// The console commands "gmd addset NAME" and "gmd remset NAME".
class CmdHandler final : public gmp::HDL_CMD_MANAGER {
public:
    explicit CmdHandler(RenderSets& sets) : _sets(sets) {}

    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;

private:
    RenderSets& _sets;
};

} // namespace gmd
