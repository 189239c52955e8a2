#pragma once

#include "fs/async/Driver.h"
#include "tests/support/temp_folder/TempFolder.h"

namespace support {

/// A temporary folder that is mounted for the length of a scope. The first one starts the file system, unless
/// that is running already, and stops it again.
///
///     support::MountedFolder data;
///     data.write("sounds/a.bin", bytes);
///     fs::async::FileHandle file("/sounds/a.bin");
class MountedFolder : public TempFolder {
public:
    explicit MountedFolder(char const* mountPath = "/", uint32_t slotCount = 16);
    ~MountedFolder();

    fs::async::DriverPtr const& driver() const { return _driver; }

private:
    std::string _mountPath;
    bool _ownsFileSystem;
    fs::async::DriverPtr _driver;
};

} // namespace support
