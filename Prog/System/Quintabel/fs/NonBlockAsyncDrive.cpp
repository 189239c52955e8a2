/*
 * Answers questions about files, and reads them, through `async::FileHandle`, which the calls open
 * for themselves by path. A whole file can be read at once into memory, or in the background by
 * one of the loaders that `AllocNonBlock` hands out, up to a fixed number.
 */
#include "fs/NonBlockAsyncDrive.h"

#include "fs/NonBlockAsync.h"
#include "fs/System.h"
#include "mem/Malloc.h"
#include "ovs/Log.h"

namespace fs {
namespace {

constexpr uint32_t readableFlag = 0x0001;
constexpr uint32_t driveVersion = 2019;
constexpr uint64_t sizeGranularity = 16;

} // namespace

bool Non_Block_Async_Drive::GetInfo(uint32_t* flags, uint32_t* version) {
    *flags = readableFlag | CanQueryAttributes;
    *version = driveVersion;
    return true;
}

uint64_t Non_Block_Async_Drive::GetAlignedSize(uint64_t size) {
    // Rounds up to a multiple of 16: 17 becomes 32 / 16 * 16 = 32, while 16 gives 31 / 16 = 1 and
    // stays 16.
    return (size + sizeGranularity - 1) / sizeGranularity * sizeGranularity;
}

ErrorCode Non_Block_Async_Drive::IsFileExist(char const* path) {
    return async::FileHandle(path) ? FS_ERROR_NONE : FS_ERROR_FILE_NOT_FOUND;
}

ErrorCode Non_Block_Async_Drive::GetFileSize(char const* path, uint64_t* size) {
    async::FileHandle const file(path);
    if (!file) {
        return FS_ERROR_FILE_NOT_FOUND;
    }
    *size = file->getSize();
    return FS_ERROR_NONE;
}

void* Non_Block_Async_Drive::ReadFileToMemory(char const* path, void* destination, uint64_t maxSize,
                                              uint64_t* outSize) {
    // A cached copy is answered without opening the file.
    if (void* const cached = System::ReadCachedFile(path, destination, maxSize, outSize)) {
        return cached;
    }
    async::FileHandle const file(path);
    if (!file) {
        return nullptr;
    }
    // Set before the checks below, so a failure there reports 0 bytes.
    if (outSize) {
        *outSize = 0;
    }
    uint32_t const size = file->getSize();
    // A file larger than the caller's memory is refused, not cut short. Without a destination
    // `maxSize` is not checked here.
    if (destination && maxSize < size) {
        return nullptr;
    }
    void* const block = destination ? destination : ovsMallocAlign(System::blockAlignment, size);
    if (!block || (size != 0 && !file->readSync(0, size, block))) {
        // Only a block allocated here is freed; memory passed in stays with the caller.
        if (!destination) {
            ovsFreeAlign(block);
        }
        return nullptr;
    }
    if (outSize) {
        *outSize = size;
    }
    return block;
}

NON_BLOCK* Non_Block_Async_Drive::AllocNonBlock(uint64_t) {
    if (_loaders.size() == maxLoaders) {
        return nullptr;
    }
    NON_BLOCK* const loader = new (std::nothrow) NON_BLOCK_ASYNC;
    if (!loader) {
        OVS_LOG_ERROR("Non_Block_Async_Drive") << "Allocation failed: nonBlock";
        return nullptr;
    }
    _loaders.emplace_back(loader);
    return loader;
}

} // namespace fs
