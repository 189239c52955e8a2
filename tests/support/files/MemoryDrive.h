#pragma once

#include "fs/NonBlockAsyncDrive.h"

#include <map>
#include <set>
#include <string>

namespace support {

/// Runs the file system for a scope, with a path expansion that works: it only turns '\' into '/'.
/// Make it before any `MountedFolder`.
class ExpandingFileSystem {
public:
    ExpandingFileSystem();
    ExpandingFileSystem(ExpandingFileSystem const&) = delete;
    ~ExpandingFileSystem();
};

/// A drive whose files are strings, for the layer that the game itself leaves without drives.
///
///     support::ExpandingFileSystem fileSystem;
///     fs::System::AddDrive<support::MemoryDrive>()->files["setup/a.gsf"] = "...";
class MemoryDrive : public fs::Non_Block_Async_Drive {
public:
    /// Serves the paths that start with `prefix`.
    explicit MemoryDrive(std::string prefix = "") : _prefix(std::move(prefix)) {}

    int AcceptsPath(char const* path) override { return std::string_view(path).starts_with(_prefix); }
    bool GetInfo(uint32_t* flags, uint32_t* version) override;
    fs::ErrorCode IsFileExist(char const* path) override;
    fs::ErrorCode GetAttributes(char const* path, uint32_t* attributes) override;
    fs::ErrorCode GetFileSize(char const* path, uint64_t* size) override;
    /// What is written shows in `files` once the stream is closed.
    fs::FILE_STREAM* OpenFile(char const* path, int access, int share, unsigned disposition) override;
    void* ReadFileToMemory(char const* path, void* destination, uint64_t maxSize, uint64_t* outSize) override;
    fs::ErrorCode Rename(char const* oldPath, char const* newPath) override;
    fs::ErrorCode DelFile(char const* path) override;
    /// Needs the parent to be in `folders`.
    fs::ErrorCode MakeDir(char const* path) override;

    std::map<std::string, std::string> files;
    std::set<std::string> folders;
    uint32_t capabilities =
        CanWrite | CanQueryAttributes | CanDelete | CanRename | CanMakeDirs | CanOpenStreams;

private:
    std::string _prefix;
};

} // namespace support
