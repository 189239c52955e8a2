#pragma once

#include "fs/async/Driver.h"

namespace fs::async::remap {

/// Answers an open with the file of the same name under another prefix, looked up in one given driver or else
/// through the whole mount table. The files belong to the driver that really opened them.
class RemapDriver final : public Driver {
public:
    /// `target` may be empty.
    RemapDriver(PathBuffer const& prefix, DriverPtr const& target);

private:
    File* openFile(char const* path) override;

    DriverPtr const _target;
    PathBuffer _prefix;
    /// Set during a forwarded open, which may match this driver's own mount again.
    bool _busy = false;
};

/// `out` is left empty when the prefix is too long.
void createRemapDriver(DriverPtr& out, char const* prefix, DriverPtr const& target = {});

} // namespace fs::async::remap
