#pragma once

#include "cstl/Singleton.h"
#include "gmp/Handlers.h"

#include <array>

namespace inp {

class HandleKeySeq;

/// Knows actions by name, and serves the kernel's command "KeySeq <name>". The kernel holds it. UI thread
/// only.
class HandleKeySeqCollection final : public cstl::Singleton<HandleKeySeqCollection>,
                                     private gmp::HDL_CMD_MANAGER {
public:
    static constexpr size_t maxNames = 100;
    static constexpr size_t maxNameLength = 17;

    /// False when the name is null or too long, or the table is full.
    bool add(HandleKeySeq& handler, char const* name);
    void remove(HandleKeySeq const& handler);

    /// Runs the first handler of this name, ignoring ASCII case. False when there is none.
    bool invoke(char const* name);

private:
    struct Entry {
        /// Null in a free entry.
        HandleKeySeq* handler = nullptr;
        char name[maxNameLength + 1] = {};
    };

    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;

    std::array<Entry, maxNames> _entries;
};

} // namespace inp
