#pragma once

#include "fs/async/WorkerDriver.h"

namespace fs::async::posix {

/// Serves the files below one folder of the machine. Paths that would lead out of it don't open.
class DriverPosixPath final : public WorkerDriver {
public:
    /// An empty root is the working folder. A root that is too long serves nothing.
    DriverPosixPath(uint32_t slotCount, char const* root);
    ~DriverPosixPath() override;

    bool isReady() const { return _ready; }

private:
    File* openFile(char const* path) override;
    bool read(Request const& request) override;

    /// Empty, or ending in '/'.
    PathBuffer _root;
    bool _ready = false;
};

/// `out` is left empty when the root is too long or the thread does not start.
void createDriverPosixPath(DriverPtr& out, uint32_t slotCount, char const* root);

} // namespace fs::async::posix
