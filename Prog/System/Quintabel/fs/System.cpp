/*
 * Routes path calls to the drives and keeps up to one whole file in memory. A path is expanded
 * first, then offered to the drives in the order they were added; `_route` does this for calls
 * that need one drive, `_queryFile` for those that may end at the mount table. Opening and
 * whole-file reading look in the cache before either. All of it hangs on the static `_pClass`, so
 * `Create` comes first. `ExpandPath` fails without a system, which is why code behind a successful
 * expansion uses `_pClass` unchecked.
 */
#include "fs/System.h"

#include "fs/FileStreamMem.h"
#include "fs/async/FileHandle.h"
#include "fs/async/Manager.h"
#include "mem/CreatePool.h"
#include "mem/Malloc.h"
#include "str/CString.h"

#include <algorithm>
#include <cstring>
#include <functional>

namespace fs {
namespace {

constexpr uint32_t mountCapacity = 128;
// A floor for the constructor's argument: asking for 100 gives 1024, while the default of 10000
// stands.
constexpr size_t minimumPoolSize = 1024;

struct ExpandedPath {
    explicit ExpandedPath(char const* path) : error(System::ExpandPath(path, text, sizeof(text))) {}

    // Must stay declared before `error`. Members are initialised in this order, so the buffer is
    // cleared first and then filled by the `ExpandPath` call that sets `error`; the other way
    // round, the clearing would wipe the result.
    char text[expandedPathSize] = {};
    ErrorCode error;
};

// Every requested bit must be present. A request for 0 passes without calling `GetInfo`, so a
// drive that cannot report its flags still serves calls that need no capability.
bool isCapable(DRIVE& drive, uint32_t capabilities) {
    uint32_t flags = 0;
    uint32_t version = 0;
    return capabilities == 0 || (drive.GetInfo(&flags, &version) && (flags & capabilities) == capabilities);
}

/// Reads bytes that it keeps alive.
class SharedMemoryStream final : public FILE_STREAM_MEM {
public:
    SharedMemoryStream(std::shared_ptr<void const> owner, void const* data, uint64_t size)
        : _owner(std::move(owner)) {
        InitRead(data, size);
    }

private:
    // Not read anywhere: it only holds a reference, so the bytes under `data` last as long as the
    // stream.
    std::shared_ptr<void const> _owner;
};

} // namespace

System* System::_pClass = nullptr;

// Cannot report a failed pool itself; `Create` tests `_pool` afterwards and drops the system if it
// is null.
System::System(size_t poolSize) {
    mem::createBufferPool(_pool, "sys-fs-oldfs", std::max(poolSize, minimumPoolSize), mem::defaultPool(),
                          false);
}

bool System::Create(int callStart) {
    return _pClass || Create(std::make_unique<System>(), callStart);
}

// When a system exists already, the one passed in is destroyed unused and its start hook does not
// run. The hook runs after `_pClass` is set, so it can already call the static functions, for
// instance to add drives.
bool System::Create(std::unique_ptr<System> system, int callStart) {
    if (_pClass) {
        return true;
    }
    async::Manager::createInstance(mountCapacity);
    if (!system->_pool) {
        return false;
    }
    _pClass = system.release();
    if (callStart == 1) {
        _pClass->onStart();
    }
    return true;
}

void System::Destroy() {
    async::Manager::destroyInstance();
    // Members are destroyed in reverse order of declaration, so the drives go before the pool they
    // were made from.
    delete _pClass;
    _pClass = nullptr;
}

void System::YieldDrives() {
    if (!_pClass) {
        return;
    }
    for (auto const& drive : _pClass->_drives) {
        drive->Yield();
    }
    _pClass->onYield();
}

ErrorCode System::ExpandPath(char const* path, char* out, unsigned outSize) {
    return _pClass && path ? _pClass->onExpandPath(path, out, outSize) : FS_ERROR_GENERAL;
}

// Capability is part of the search: a drive that claims the path but lacks a bit is passed over,
// and a later one may serve.
DRIVE* System::_servingDrive(char const* path, uint32_t capabilities) const {
    auto const found = std::ranges::find_if(_drives, [&](auto const& drive) {
        return isCapable(*drive, capabilities) && drive->AcceptsPath(path) == 1;
    });
    return found != _drives.end() ? found->get() : nullptr;
}

DRIVE* System::_acceptingDrive(char const* path, uint32_t capabilities) const {
    auto const found = std::ranges::find_if(_drives, [&](auto const& drive) {
        return isCapable(*drive, capabilities) && drive->AcceptsPath(path) != 0;
    });
    return found != _drives.end() ? found->get() : nullptr;
}

// `withoutDrive` is the answer when no capable drive claims the path, so each caller picks its own
// error. `std::invoke` lets `operation` be either a `DRIVE` member function or a lambda that
// carries further arguments.
template <class Operation>
ErrorCode System::_route(char const* path, uint32_t capabilities, ErrorCode withoutDrive,
                         Operation operation) {
    ExpandedPath const expanded(path);
    if (expanded.error) {
        return expanded.error;
    }
    DRIVE* const drive = _pClass->_servingDrive(expanded.text, capabilities);
    return drive ? std::invoke(operation, *drive, expanded.text) : withoutDrive;
}

// Searches with no capability and tests it afterwards, to tell an unclaimed path
// (FS_ERROR_PATH_NOT_FOUND) from a drive that cannot do it (FS_ERROR_UNSUPPORTED). The first drive
// to claim the path therefore decides, even if a later one has the capability.
ErrorCode System::_routeOptional(char const* path, uint32_t capability,
                                 ErrorCode (DRIVE::*operation)(char const*)) {
    return _route(path, 0, FS_ERROR_PATH_NOT_FOUND, [=](DRIVE& drive, char const* expanded) {
        return isCapable(drive, capability) ? (drive.*operation)(expanded) : FS_ERROR_UNSUPPORTED;
    });
}

// A drive's error only moves the search on and is not reported. If expansion fails, neither the
// drives nor the mount table are asked.
template <class Query>
ErrorCode System::_queryFile(char const* path, uint64_t* size, Query query) {
    ExpandedPath const expanded(path);
    if (expanded.error) {
        return expanded.error;
    }
    for (auto const& drive : _pClass->_drives) {
        if (drive->AcceptsPath(expanded.text) == 1 && query(*drive, expanded.text) == FS_ERROR_NONE) {
            return FS_ERROR_NONE;
        }
    }
    // The mount table gets the path as the caller wrote it, not the expanded form.
    async::FileHandle const file(path);
    if (file && size) {
        *size = file->getSize();
    }
    return file ? FS_ERROR_NONE : FS_ERROR_FUNCTION;
}

DRIVE* System::FindDrive(char const* path) {
    ExpandedPath const expanded(path);
    if (expanded.error) {
        return nullptr;
    }
    for (auto const& drive : _pClass->_drives) {
        // The caller's own spelling counts with any answer but 0, the expanded one only with 1.
        if (drive->AcceptsPath(path) != 0 || drive->AcceptsPath(expanded.text) == 1) {
            return drive.get();
        }
    }
    return nullptr;
}

ErrorCode System::IsFileExist(char const* path) {
    return _queryFile(path, nullptr,
                      [](DRIVE& drive, char const* expanded) { return drive.IsFileExist(expanded); });
}

ErrorCode System::GetFileSize(char const* path, uint64_t* size) {
    return _queryFile(path, size,
                      [=](DRIVE& drive, char const* expanded) { return drive.GetFileSize(expanded, size); });
}

ErrorCode System::IsDirExist(char const* path) {
    return _route(path, 0, FS_ERROR_FUNCTION, &DRIVE::IsDirExist);
}

ErrorCode System::GetAttributes(char const* path, uint32_t* attributes) {
    return _route(
        path, DRIVE::CanQueryAttributes, FS_ERROR_FUNCTION,
        [=](DRIVE& drive, char const* expanded) { return drive.GetAttributes(expanded, attributes); });
}

ErrorCode System::SetAttributes(char const* path, uint32_t attributes) {
    return _route(path, 0, FS_ERROR_FUNCTION, [=](DRIVE& drive, char const* expanded) {
        return drive.SetAttributes(expanded, attributes);
    });
}

// Clears `location` first, so it reads 0 after a failure; it must not be null.
ErrorCode System::GetFileLocation(char const* path, uint32_t* location) {
    *location = 0;
    return _route(path, 0, FS_ERROR_PATH_NOT_FOUND, [=](DRIVE& drive, char const* expanded) {
        return drive.GetFileLocation(expanded, location);
    });
}

ErrorCode System::PrefetchFile(char const* path) {
    return _routeOptional(path, DRIVE::CanPrefetch, &DRIVE::PrefetchFile);
}

ErrorCode System::EvictFile(char const* path) {
    return _routeOptional(path, DRIVE::CanEvict, &DRIVE::EvictFile);
}

ErrorCode System::VerifyFile(char const* path) {
    return _routeOptional(path, DRIVE::CanVerify, &DRIVE::VerifyFile);
}

ErrorCode System::DelFile(char const* path) {
    return _route(path, DRIVE::CanDelete, FS_ERROR_FILE_NOT_FOUND, &DRIVE::DelFile);
}

ErrorCode System::MakeDir(char const* path) {
    return _route(path, DRIVE::CanMakeDirs, FS_ERROR_PATH_NOT_FOUND, &DRIVE::MakeDir);
}

ErrorCode System::MakeDirRecursive(char const* path) {
    if (!_pClass || !path) {
        return FS_ERROR_GENERAL;
    }
    uint32_t attributes = 0;
    if (GetAttributes(path, &attributes) == FS_ERROR_NONE) {
        return attributes & directoryAttribute ? FS_ERROR_NONE : FS_ERROR_FILE_EXIST;
    }
    ErrorCode const made = MakeDir(path);
    // Only a missing path is worth a try at the parent. FS_ERROR_FILE_EXIST counts as success,
    // which matters when the attributes could not be queried above.
    if (made != FS_ERROR_PATH_NOT_FOUND) {
        return made == FS_ERROR_FILE_EXIST ? FS_ERROR_NONE : made;
    }

    // Cuts the last component off a copy, makes what remains, then tries the whole path again: for
    // `a\b\c` it makes `a\b` first, which may in turn make `a`. Each round shortens the path, and
    // one without a separator ends the recursion.
    async::PathBuffer parent;
    str::copy(parent, path);
    char* separator = std::strrchr(parent, '\\');
    separator = separator ? separator : std::strrchr(parent, '/');
    if (!separator) {
        return FS_ERROR_PATH_NOT_FOUND;
    }
    *separator = '\0';
    ErrorCode const madeParent = MakeDirRecursive(parent);
    return madeParent ? madeParent : MakeDir(path);
}

ErrorCode System::DeleteDir(char const* path) {
    return _route(path, DRIVE::CanDelete, FS_ERROR_PATH_NOT_FOUND, &DRIVE::DeleteDir);
}

ErrorCode System::Rename(char const* oldPath, char const* newPath) {
    ExpandedPath const target(newPath);
    if (target.error) {
        return target.error;
    }
    return _route(oldPath, DRIVE::CanRename, FS_ERROR_FILE_NOT_FOUND,
                  [&](DRIVE& drive, char const* expanded) {
                      // The drive was chosen by the old path, so it must claim the new one as
                      // well.
                      return drive.AcceptsPath(target.text) == 1 ? drive.Rename(expanded, target.text)
                                                                 : FS_ERROR_UNSUPPORTED;
                  });
}

ErrorCode System::FormatDrive(char const* path) {
    DRIVE* const drive = _pClass && path ? _pClass->_acceptingDrive(path) : nullptr;
    if (!drive) {
        return FS_ERROR_PATH_NOT_FOUND;
    }
    // Tested after the search, so that a drive which cannot format is told apart from a missing
    // one.
    return isCapable(*drive, DRIVE::CanFormat) ? drive->FormatDrive() : FS_ERROR_UNSUPPORTED;
}

ErrorCode System::GetTotalDiskSpace(char const* path, uint32_t* first, uint32_t* second, uint32_t* third) {
    if (!_pClass) {
        return FS_ERROR_GENERAL;
    }
    DRIVE* const drive = path ? _pClass->_acceptingDrive(path) : nullptr;
    return drive ? drive->GetTotalDiskSpace(first, second, third) : FS_ERROR_PATH_NOT_FOUND;
}

ErrorCode System::GetFreeDiskSpace(char const* path, uint32_t* first, uint32_t* second, uint32_t* third) {
    if (!_pClass) {
        return FS_ERROR_GENERAL;
    }
    DRIVE* const drive = path ? _pClass->_acceptingDrive(path) : nullptr;
    return drive ? drive->GetFreeDiskSpace(first, second, third) : FS_ERROR_PATH_NOT_FOUND;
}

FIND_FILE* System::FindFile(char const* pattern) {
    ExpandedPath const expanded(pattern);
    DRIVE* const drive = expanded.error ? nullptr : _pClass->_servingDrive(expanded.text);
    return drive ? drive->FindFile(expanded.text) : nullptr;
}

FILE_STREAM* System::OpenFile(char const* path, int access, int share, unsigned disposition) {
    if (_isCached(path)) {
        if (access == OPEN_FILE_READ) {
            auto const& bytes = _pClass->_cachedBytes;
            return new (std::nothrow) SharedMemoryStream(bytes, bytes->data(), bytes->size());
        }
        // Any access other than plain reading drops the cached copy, since the file may change
        // under it. Streams already open on it keep their own reference.
        UncacheFile(path);
    }
    ExpandedPath const expanded(path);
    if (expanded.error) {
        return nullptr;
    }
    // Writing needs a drive that answers exactly 1 and has both capabilities; reading is content
    // with any answer but 0.
    DRIVE* const drive = access & OPEN_FILE_WRITE
                             ? _pClass->_servingDrive(expanded.text, DRIVE::CanOpenStreams | DRIVE::CanWrite)
                             : _pClass->_acceptingDrive(expanded.text, DRIVE::CanOpenStreams);
    return drive ? drive->OpenFile(expanded.text, access, share, disposition) : nullptr;
}

FILE_STREAM* System::OpenFileReadMem(char const* path) {
    if (_isCached(path)) {
        return OpenFile(path, OPEN_FILE_READ, OPEN_FILE_SHARE_READ, OPEN_FILE_OPENEXIST);
    }
    uint64_t size = 0;
    void* const block = ReadFileToMemory(path, nullptr, 0, &size);
    if (!block) {
        return nullptr;
    }
    // Takes the block over before the stream is allocated, so it is freed even if that allocation
    // fails.
    std::shared_ptr<void> const owner(block, [](void* bytes) { ovsFreeAlign(bytes); });
    return new (std::nothrow) SharedMemoryStream(owner, block, size);
}

void* System::ReadFileToMemory(char const* path, void* destination, uint64_t maxSize, uint64_t* outSize) {
    if (_isCached(path)) {
        return ReadCachedFile(path, destination, maxSize, outSize);
    }
    DRIVE* const drive = FindDrive(path);
    // The temporary lives until the end of the full expression, so its text stays valid throughout
    // the drive's call.
    return drive ? drive->ReadFileToMemory(ExpandedPath(path).text, destination, maxSize, outSize) : nullptr;
}

void* System::ReadCachedFile(char const* path, void* destination, uint64_t maxSize, uint64_t* outSize) {
    if (!_isCached(path)) {
        return nullptr;
    }
    std::vector<std::byte> const& bytes = *_pClass->_cachedBytes;
    // `maxSize` counts only with a `destination`: a file of 25 bytes gives 10 to a buffer of 10,
    // and all 25 to a new block whatever `maxSize` says.
    size_t const count = destination && maxSize < bytes.size() ? static_cast<size_t>(maxSize) : bytes.size();
    void* const block = destination ? destination : ovsMallocAlign(blockAlignment, count);
    if (!block) {
        return nullptr;
    }
    std::copy_n(bytes.begin(), count, static_cast<std::byte*>(block));
    if (outSize) {
        *outSize = count;
    }
    return block;
}

bool System::CacheFile(char const* path) {
    ExpandedPath const expanded(path);
    if (expanded.error) {
        return false;
    }
    // The single place is not taken over: another file has to be uncached first. Caching the same
    // file again succeeds without reading it.
    if (_pClass->_cachedBytes) {
        return _isCached(path);
    }
    Closing<FILE_STREAM> const file(
        OpenFile(path, OPEN_FILE_READ, OPEN_FILE_SHARE_READ, OPEN_FILE_OPENEXIST));
    if (!file) {
        return false;
    }
    std::vector<std::byte> bytes(static_cast<size_t>(file->GetFileSize()));
    // A short read leaves the cache empty, as name and bytes are set only once the whole file is
    // in.
    if (file->Read(bytes.data(), bytes.size()) != file->GetFileSize()) {
        return false;
    }
    _pClass->_cachedName = expanded.text;
    _pClass->_cachedBytes = std::make_shared<std::vector<std::byte> const>(std::move(bytes));
    return true;
}

bool System::UncacheFile(char const* path) {
    if (!_isCached(path)) {
        return false;
    }
    // The name stays behind, harmlessly, because `_isCached` looks for the bytes before it
    // compares names.
    _pClass->_cachedBytes.reset();
    return true;
}

bool System::_isCached(char const* path) {
    if (!_pClass || !_pClass->_cachedBytes || !path) {
        return false;
    }
    // Drives ask with a path that is already expanded, everybody else with one that is not.
    if (str::equalsI(_pClass->_cachedName, path)) {
        return true;
    }
    ExpandedPath const expanded(path);
    return !expanded.error && str::equalsI(_pClass->_cachedName, expanded.text);
}

} // namespace fs
