/*
 * Opens a file through the mount table, holds it together with a reference to its driver, and
 * closes it directly at that driver, so closing needs no table. `readWholeFile` uses such a handle
 * for a single blocking read.
 */
#include "fs/async/FileHandle.h"

#include "fs/async/Manager.h"

#include <utility>

namespace fs::async {

FileHandle::FileHandle(char const* path)
    : _file(Manager::open(path)), _driver(_file ? _file->getDriver() : nullptr) {}

FileHandle& FileHandle::operator=(FileHandle&& other) noexcept {
    if (this != &other) {
        close();
        _file = std::exchange(other._file, nullptr);
        _driver = std::exchange(other._driver, nullptr);
    }
    return *this;
}

void FileHandle::close() {
    if (_file) {
        // The file goes back before the reference is dropped, which may be the last one keeping
        // the driver alive.
        _driver->closeFileLocked(std::exchange(_file, nullptr));
        _driver = nullptr;
    }
}

std::optional<std::vector<std::byte>> readWholeFile(char const* path) {
    FileHandle const file(path);
    if (!file) {
        return std::nullopt;
    }
    std::vector<std::byte> bytes(file->getSize());
    // An empty file gives an empty vector without a read, as `readSync` refuses a size of 0.
    if (!bytes.empty() && !file->readSync(0, file->getSize(), bytes.data())) {
        return std::nullopt;
    }
    return bytes;
}

} // namespace fs::async
