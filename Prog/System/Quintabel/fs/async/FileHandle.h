#pragma once

#include "fs/async/Driver.h"

#include <optional>
#include <vector>

namespace fs::async {

/// Owns a file opened through the mount table, and closes it. It also keeps the file's driver alive, so it
/// may outlive the mount and the table.
class FileHandle {
public:
    FileHandle() = default;
    /// Empty when the file cannot be opened.
    explicit FileHandle(char const* path);
    FileHandle(FileHandle&& other) noexcept { *this = std::move(other); }
    FileHandle& operator=(FileHandle&& other) noexcept;
    ~FileHandle() { close(); }

    void close();

    File* get() const { return _file; }
    File* operator->() const { return _file; }
    explicit operator bool() const { return _file != nullptr; }

private:
    File* _file = nullptr;
    DriverPtr _driver;
};

/// The whole of a file, or nothing when it cannot be opened or read. Blocks.
std::optional<std::vector<std::byte>> readWholeFile(char const* path);

} // namespace fs::async
