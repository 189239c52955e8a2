#pragma once

#include <cstddef>
#include <cstdint>

// The codes and flags of the drive-based file layer. Scripts see them under the same names and values.
namespace fs {

enum ErrorCode : uint32_t {
    FS_ERROR_NONE,
    FS_ERROR_FUNCTION,
    FS_ERROR_FILE_NOT_FOUND,
    FS_ERROR_PATH_NOT_FOUND,
    FS_ERROR_ACCESS_DENIED,
    FS_ERROR_INVALID_HANDLE,
    FS_ERROR_READ_FAULT,
    FS_ERROR_WRITE_FAULT,
    FS_ERROR_BAD_ARGUMENTS,
    FS_ERROR_INSUFFICIENT_BUFFER,
    FS_ERROR_TOO_MANY_FILES,
    FS_ERROR_MEMORY,
    FS_ERROR_WRITE_PROTECT,
    FS_ERROR_NO_FILES,
    FS_ERROR_DEVICE_FAIL,
    FS_ERROR_DIRECTORY,
    FS_ERROR_IN_PROGRESS,
    FS_ERROR_FILE_EXIST,
    FS_ERROR_DEADLOCK,
    FS_ERROR_NO_PROCESS,
    FS_ERROR_NO_FREE_SPACE,
    FS_ERROR_NOT_MOUNT,
    FS_ERROR_UNSUPPORTED,
    FS_ERROR_DEVICE_CHANGED,
    FS_ERROR_UNFORMATTED,
    FS_ERROR_DIR_NOT_EMPTY,
    FS_ERROR_EOF,
    FS_ERROR_UNKNOWN,
    FS_ERROR_GENERAL,
};

enum FileAccess : int { OPEN_FILE_QUERY, OPEN_FILE_READ, OPEN_FILE_WRITE, OPEN_FILE_READWRITE };

enum FileShare : int {
    OPEN_FILE_SHARE_NONE,
    OPEN_FILE_SHARE_READ,
    OPEN_FILE_SHARE_WRITE,
    OPEN_FILE_SHARE_READWRITE,
};

enum FileDisposition : unsigned {
    OPEN_FILE_CREATENEW = 1,
    OPEN_FILE_OPENEXIST = 2,
    OPEN_FILE_CREATEALWAYS = 4,
    OPEN_FILE_OPENALWAYS = 8,
    OPEN_FILE_TEMPORARY = 16,
    OPEN_FILE_SELFDELETE = 32,
    OPEN_FILE_APPEND = 64,
    OPEN_FILE_TRUNC = 128,
};

enum SeekOrigin : int {
    FS_SEEK_SET = 1,
    FS_SEEK_CUR = 2,
    FS_SEEK_END = 3, ///< a positive offset counts back from the end
};

enum DriveAction : int {
    DRIVE_ACTION_READY,
    DRIVE_ACTION_EJECT,
    DRIVE_ACTION_CHECKFORMAT,
    DRIVE_ACTION_UNMOUNT,
    DRIVE_ACTION_MOUNT,
};

enum DiskOperationFlag : unsigned {
    DISK_FAIL_READ_ONLY = 1,
    DISK_DONT_REMOVE_DIR = 2,
    DISK_FILES_ONLY = 4,
    DISK_SKIP_SUBFOLDERS = 8,
    DISK_EXIST_FAIL = 16,
};

enum FileHardwareInfo : int { FILEHWINFO_CDROMSEC = 1, FILEHWINFO_FILESIZE = 2 };

inline constexpr uint32_t DEFAULT_NON_BLOCK_SIZE = 131072;

/// The bit of a file's attributes that marks a folder.
inline constexpr uint32_t directoryAttribute = 0x80;

/// The size of the buffers that receive an expanded path.
inline constexpr size_t expandedPathSize = 256;

} // namespace fs
