#pragma once

#include "fs/Drive.h"
#include "mem/Owned.h"

#include <string>
#include <vector>

namespace fs {

/// The root of the synchronous, drive-based file layer. Creating it also brings up the mount table
/// (`fs::async::Manager`).
///
/// A path operation first expands its path through a hook and then goes to a drive that claims it. The game
/// overrides no hook and adds no drive, so there every path operation fails: with FS_ERROR_GENERAL, null or
/// false. The game's files are read through the mount table. This layer takes no lock.
class System {
public:
    static constexpr size_t maxDrives = 50;
    static constexpr size_t defaultPoolSize = 10000;
    /// Of the blocks that `ReadFileToMemory` allocates.
    static constexpr size_t blockAlignment = 16;

    /// True also when the system exists already. A `callStart` of 1 runs the start hook.
    static bool Create(int callStart);
    /// The same with a platform's subclass.
    static bool Create(std::unique_ptr<System> system, int callStart);
    static void Destroy();
    static bool exists() { return _pClass != nullptr; }

    /// Appends a drive, which the system owns. Null without a system, or when its table or pool is full.
    template <class Drive, class... Args>
    static Drive* AddDrive(Args&&... args);

    static void YieldDrives();
    static ErrorCode ExpandPath(char const* path, char* out, unsigned outSize);
    static DRIVE* FindDrive(char const* path);

    /// These two fall back on the mount table, and answer FS_ERROR_FUNCTION for a missing file.
    static ErrorCode IsFileExist(char const* path);
    static ErrorCode GetFileSize(char const* path, uint64_t* size);

    static ErrorCode IsDirExist(char const* path);
    static ErrorCode GetAttributes(char const* path, uint32_t* attributes);
    static ErrorCode SetAttributes(char const* path, uint32_t attributes);
    static ErrorCode GetFileLocation(char const* path, uint32_t* location);
    static ErrorCode PrefetchFile(char const* path);
    static ErrorCode EvictFile(char const* path);
    static ErrorCode VerifyFile(char const* path);
    static ErrorCode DelFile(char const* path);
    static ErrorCode MakeDir(char const* path);
    static ErrorCode MakeDirRecursive(char const* path);
    static ErrorCode DeleteDir(char const* path);
    /// Both paths must lie on one drive.
    static ErrorCode Rename(char const* oldPath, char const* newPath);

    /// These three name a drive, and their path is not expanded.
    static ErrorCode FormatDrive(char const* path);
    static ErrorCode GetTotalDiskSpace(char const* path, uint32_t* first, uint32_t* second, uint32_t* third);
    static ErrorCode GetFreeDiskSpace(char const* path, uint32_t* first, uint32_t* second, uint32_t* third);

    /// The caller owns what these three give.
    static FIND_FILE* FindFile(char const* pattern);
    static FILE_STREAM* OpenFile(char const* path, int access, int share, unsigned disposition);
    /// A stream over a copy of the whole file.
    static FILE_STREAM* OpenFileReadMem(char const* path);

    /// Reads a whole file into `destination`, which holds `maxSize` bytes, or else into a new block for
    /// `ovsFreeAlign`. Answers where the bytes are, or null. `outSize` may be null.
    static void* ReadFileToMemory(char const* path, void* destination, uint64_t maxSize, uint64_t* outSize);
    /// The same from the cache alone; what does not fit `destination` is left out.
    static void* ReadCachedFile(char const* path, void* destination, uint64_t maxSize, uint64_t* outSize);

    /// Keeps a file in memory, where reads find it first. There is room for one.
    static bool CacheFile(char const* path);
    static bool UncacheFile(char const* path);

    explicit System(size_t poolSize = defaultPoolSize);
    virtual ~System() = default;

protected:
    virtual void onStart() {}
    virtual void onYield() {}
    /// Writes the full form of `path`, which the drives will see.
    virtual ErrorCode onExpandPath(char const* /*path*/, char* /*out*/, unsigned /*outSize*/) {
        return FS_ERROR_GENERAL;
    }

private:
    /// The first drive with all the `capabilities` that claims `path`.
    DRIVE* _servingDrive(char const* path, uint32_t capabilities = 0) const;
    /// The same, content with any answer but 0.
    DRIVE* _acceptingDrive(char const* path, uint32_t capabilities = 0) const;
    /// Expands `path` and calls `operation(drive, expandedPath)` on its serving drive.
    template <class Operation>
    static ErrorCode _route(char const* path, uint32_t capabilities, ErrorCode withoutDrive,
                            Operation operation);
    static ErrorCode _routeOptional(char const* path, uint32_t capability,
                                    ErrorCode (DRIVE::*operation)(char const*));
    /// Asks every drive that claims `path` until one answers FS_ERROR_NONE, then the mount table.
    template <class Query>
    static ErrorCode _queryFile(char const* path, uint64_t* size, Query query);
    static bool _isCached(char const* path);

    static System* _pClass;

    mem::PoolPtr _pool;
    std::vector<mem::Owned<DRIVE>> _drives;
    std::string _cachedName;
    /// Shared with the streams that read it, so that they survive its removal from the cache.
    std::shared_ptr<std::vector<std::byte> const> _cachedBytes;
};

template <class Drive, class... Args>
Drive* System::AddDrive(Args&&... args) {
    if (!_pClass || _pClass->_drives.size() == maxDrives) {
        return nullptr;
    }
    mem::Owned<Drive> drive = mem::makeOwned<Drive>(_pClass->_pool, std::forward<Args>(args)...);
    Drive* const added = drive.get();
    if (added) {
        _pClass->_drives.push_back(std::move(drive));
    }
    return added;
}

} // namespace fs
