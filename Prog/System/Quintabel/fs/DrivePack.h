#pragma once

#include "fs/Drive.h"

#include <string>

namespace fs {

/// The base of drives that serve a pack: they claim every path that starts with their name, whatever its
/// case.
class DRIVE_PACK : public DRIVE {
public:
    explicit DRIVE_PACK(char const* name) : _name(name) {}

    int AcceptsPath(char const* path) override;
    bool GetInfo(uint32_t* flags, uint32_t* version) override;
    int GetMaxPathLength() override { return maxLength; }
    int GetMaxFileNameLength() override { return maxLength; }
    int GetMaxExtLength() override { return maxLength; }
    int GetMaxDirLength() override { return maxLength; }
    ErrorCode IsFileExist(char const*) override { return FS_ERROR_GENERAL; }
    ErrorCode GetAttributes(char const*, uint32_t*) override { return FS_ERROR_GENERAL; }
    ErrorCode GetFileSize(char const*, uint64_t*) override { return FS_ERROR_GENERAL; }
    FIND_FILE* FindFile(char const*) override { return nullptr; }
    FILE_STREAM* OpenFile(char const*, int, int, unsigned) override { return nullptr; }

protected:
    std::string const& packName() const { return _name; }

private:
    static constexpr int maxLength = 256;

    std::string _name;
};

} // namespace fs
