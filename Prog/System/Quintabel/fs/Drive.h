#pragma once

#include "fs/FileStream.h"
#include "fs/FindFile.h"
#include "fs/NonBlock.h"

namespace fs {

/// A storage device of the synchronous file layer. It claims the paths that it serves and announces what it
/// can do; `System` owns it and routes operations to it, with their paths already expanded.
class DRIVE : public cstl::HandleTarget<DRIVE> {
public:
    enum Capability : uint32_t {
        CanWrite = 0x0002,
        CanPrefetch = 0x0100,
        CanVerify = 0x0200,
        CanEvict = 0x0400,
        CanQueryAttributes = 0x0800,
        CanFormat = 0x1000,
        CanDelete = 0x2000,
        CanRename = 0x4000,
        CanMakeDirs = 0x8000,
        CanOpenStreams = 0x40000,
    };

    virtual ~DRIVE() = default;

    /// 1 for a path that this drive serves. A few operations accept any answer but 0.
    virtual int AcceptsPath(char const* path) = 0;
    /// A turn for background work.
    virtual void Yield() {}

    virtual char const* GetName() = 0;
    /// `flags` receives `Capability` bits.
    virtual bool GetInfo(uint32_t* /*flags*/, uint32_t* /*version*/) { return false; }
    virtual int GetMaxPathLength() = 0;
    virtual int GetMaxFileNameLength() = 0;
    virtual int GetMaxExtLength() = 0;
    virtual int GetMaxDirLength() = 0;
    /// The room that `size` bytes take.
    virtual uint64_t GetAlignedSize(uint64_t size) = 0;
    /// `command` is a `DriveAction`.
    virtual ErrorCode SendCommand(int command) = 0;

    /// FS_ERROR_NONE when it does.
    virtual ErrorCode IsFileExist(char const* path) = 0;
    virtual ErrorCode IsDirExist(char const* path) { return IsFileExist(path); }
    virtual ErrorCode GetAttributes(char const* path, uint32_t* attributes) = 0;
    virtual ErrorCode SetAttributes(char const* path, uint32_t attributes) = 0;
    virtual ErrorCode GetFileSize(char const* path, uint64_t* size) = 0;
    /// Where the file lies on the device, for devices that know.
    virtual ErrorCode GetFileLocation(char const* /*path*/, uint32_t* location) {
        *location = 0;
        return FS_ERROR_NONE;
    }

    /// For devices with a cache or checksums of their own.
    virtual ErrorCode PrefetchFile(char const* /*path*/) { return FS_ERROR_UNSUPPORTED; }
    virtual ErrorCode EvictFile(char const* /*path*/) { return FS_ERROR_UNSUPPORTED; }
    virtual ErrorCode VerifyFile(char const* /*path*/) { return FS_ERROR_UNSUPPORTED; }

    virtual FIND_FILE* FindFile(char const* pattern) = 0;
    virtual FILE_STREAM* OpenFile(char const* path, int access, int share, unsigned disposition) = 0;
    /// As `System::ReadFileToMemory`.
    virtual void* ReadFileToMemory(char const* path, void* destination, uint64_t maxSize,
                                   uint64_t* outSize) = 0;

    virtual ErrorCode FormatDrive() { return FS_ERROR_UNSUPPORTED; }
    virtual ErrorCode unformat() { return FS_ERROR_UNSUPPORTED; }
    virtual ErrorCode Rename(char const* /*oldPath*/, char const* /*newPath*/) {
        return FS_ERROR_UNSUPPORTED;
    }
    virtual ErrorCode DelFile(char const* /*path*/) { return FS_ERROR_UNSUPPORTED; }
    virtual ErrorCode MakeDir(char const* /*path*/) { return FS_ERROR_UNSUPPORTED; }
    virtual ErrorCode DeleteDir(char const* /*path*/) { return FS_ERROR_UNSUPPORTED; }

    /// The space is the product of the three figures, in units that the device chooses.
    virtual ErrorCode GetTotalDiskSpace(uint32_t*, uint32_t*, uint32_t*) { return FS_ERROR_UNSUPPORTED; }
    virtual ErrorCode GetFreeDiskSpace(uint32_t*, uint32_t*, uint32_t*) { return FS_ERROR_UNSUPPORTED; }
    virtual int CheckConnected() { return 0; }
    virtual uint32_t GetFreeFilesNum() { return 0; }
    virtual int IsFormated() { return 0; }

    /// A background loader that stays the drive's; null when it has none to give.
    virtual NON_BLOCK* AllocNonBlock(uint64_t /*size*/) { return nullptr; }
};

} // namespace fs
