/*
 * Mounts a driver for the temporary folder's path, creating the file system first if no Manager
 * exists.
 */
#include "tests/support/files/MountedFolder.h"

#include "fs/System.h"
#include "fs/async/Manager.h"
#include "fs/async/posix/DriverPosixPath.h"

namespace support {

using fs::async::Manager;

MountedFolder::MountedFolder(char const* mountPath, uint32_t slotCount)
    : _mountPath(mountPath), _ownsFileSystem(!Manager::instance()) {
    if (_ownsFileSystem) {
        fs::System::Create(1);
    }
    fs::async::posix::createDriverPosixPath(_driver, slotCount, path().c_str());
    Manager::instance()->mount(_driver, mountPath);
}

MountedFolder::~MountedFolder() {
    // The owner takes down the whole file system. Others remove just their mount, if a Manager is
    // still there.
    if (_ownsFileSystem) {
        fs::System::Destroy();
    } else if (Manager::instance()) {
        Manager::instance()->unmount(_mountPath.c_str());
    }
}

} // namespace support
