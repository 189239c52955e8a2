/*
 * Forwards each open, with its own prefix put before the path, to the target or, without one, to
 * Manager::open.
 */
#include "fs/async/remap/RemapDriver.h"

#include "fs/async/Manager.h"

namespace fs::async::remap {

RemapDriver::RemapDriver(PathBuffer const& prefix, DriverPtr const& target) : Driver(1), _target(target) {
    joinPath(_prefix, prefix);
}

File* RemapDriver::openFile(char const* path) {
    PathBuffer forwarded;
    // A forwarded open that comes back here gets null; otherwise it would be forwarded again
    // without end.
    if (_busy || !joinPath(forwarded, _prefix, path)) {
        return nullptr;
    }
    _busy = true;
    File* const file = _target ? _target->openFileLocked(forwarded) : Manager::open(forwarded);
    _busy = false;
    return file;
}

void createRemapDriver(DriverPtr& out, char const* prefix, DriverPtr const& target) {
    PathBuffer bounded;
    out = joinPath(bounded, prefix) ? cstl::makeRef<RemapDriver>(bounded, target) : nullptr;
}

} // namespace fs::async::remap
