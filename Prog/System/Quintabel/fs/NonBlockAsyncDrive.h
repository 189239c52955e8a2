/*
 * Declares a drive that overrides the existence, size and whole-file read calls, and refuses
 * streams, searches, attributes and commands with a fixed answer.
 */
#pragma once

#include "fs/Drive.h"

#include <vector>

namespace fs {

/// A read-only drive over the mount table. It claims no path, so it serves only those who hold it.
class Non_Block_Async_Drive : public DRIVE {
public:
    static constexpr size_t maxLoaders = 4;

    // Each drive search in `System` takes 0 as a refusal, so this drive can sit in its table
    // without changing where a path is routed.
    int AcceptsPath(char const*) override { return 0; }
    char const* GetName() override { return "nonBlock async drive"; }
    bool GetInfo(uint32_t* flags, uint32_t* version) override;
    int GetMaxPathLength() override { return maxLength; }
    int GetMaxFileNameLength() override { return maxLength; }
    int GetMaxExtLength() override { return maxLength; }
    int GetMaxDirLength() override { return maxLength; }
    uint64_t GetAlignedSize(uint64_t size) override;
    ErrorCode SendCommand(int) override { return FS_ERROR_UNSUPPORTED; }

    ErrorCode IsFileExist(char const* path) override;
    ErrorCode GetAttributes(char const*, uint32_t*) override { return FS_ERROR_UNSUPPORTED; }
    ErrorCode SetAttributes(char const*, uint32_t) override { return FS_ERROR_UNSUPPORTED; }
    ErrorCode GetFileSize(char const* path, uint64_t* size) override;
    // Null is the refusal here, as there is no error code to return; `System::FindFile` and
    // `System::OpenFile` hand it on to their caller.
    FIND_FILE* FindFile(char const*) override { return nullptr; }
    FILE_STREAM* OpenFile(char const*, int, int, unsigned) override { return nullptr; }
    void* ReadFileToMemory(char const* path, void* destination, uint64_t maxSize, uint64_t* outSize) override;
    NON_BLOCK* AllocNonBlock(uint64_t size) override;

private:
    // One limit answers all four length queries.
    static constexpr int maxLength = 260;

    // Owned here, so whatever is still in the list dies with the drive.
    std::vector<std::unique_ptr<NON_BLOCK>> _loaders;
};

} // namespace fs
