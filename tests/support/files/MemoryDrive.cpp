/*
 * Keeps files as strings and folders as names in two containers that the drive's methods look up
 * by path, exactly as the path is written. Reading streams get the stored string's own buffer.
 * Writing goes through a stream that gathers the data in memory and stores it in the string only
 * when it is destroyed. An entry must therefore stay in `files` for as long as a writing stream on
 * it is open.
 */
#include "tests/support/files/MemoryDrive.h"

#include "fs/FileStreamMem.h"
#include "fs/System.h"
#include "mem/Malloc.h"
#include "ovs/Path.h"
#include "str/CString.h"

namespace support {
namespace {

class ExpandingSystem final : public fs::System {
    fs::ErrorCode onExpandPath(char const* path, char* out, unsigned outSize) override {
        if (str::snprintf(out, outSize, "%s", path) < 0) {
            return fs::FS_ERROR_INSUFFICIENT_BUFFER;
        }
        ovsPathSetSeparators(out, '/');
        return fs::FS_ERROR_NONE;
    }
};

class SavingStream final : public fs::FILE_STREAM_MEM {
public:
    explicit SavingStream(std::string& file) : _file(file) { InitWrite(1024); }

    ~SavingStream() override {
        // The string needs its final size first, because FillMemoryPtr writes into its buffer. The
        // base class is still intact while this destructor's body runs.
        _file.resize(static_cast<size_t>(GetFileSize()));
        FillMemoryPtr(_file.data(), _file.size());
    }

private:
    std::string& _file;
};

} // namespace

ExpandingFileSystem::ExpandingFileSystem() {
    fs::System::Create(std::make_unique<ExpandingSystem>(), 1);
}

ExpandingFileSystem::~ExpandingFileSystem() {
    fs::System::Destroy();
}

bool MemoryDrive::GetInfo(uint32_t* flags, uint32_t* version) {
    *flags = capabilities;
    *version = 1;
    return true;
}

fs::ErrorCode MemoryDrive::IsFileExist(char const* path) {
    return files.contains(path) ? fs::FS_ERROR_NONE : fs::FS_ERROR_FILE_NOT_FOUND;
}

fs::ErrorCode MemoryDrive::GetAttributes(char const* path, uint32_t* attributes) {
    *attributes = folders.contains(path) ? fs::directoryAttribute : 0;
    // A missing path gets the attributes 0 as well, so only the result tells it from a plain file.
    return folders.contains(path) ? fs::FS_ERROR_NONE : IsFileExist(path);
}

fs::ErrorCode MemoryDrive::GetFileSize(char const* path, uint64_t* size) {
    // The check comes first because `files[path]` would create an empty file, which IsFileExist
    // would then find.
    if (files.contains(path)) {
        *size = files[path].size();
    }
    return IsFileExist(path);
}

fs::FILE_STREAM* MemoryDrive::OpenFile(char const* path, int access, int, unsigned) {
    if (access & fs::OPEN_FILE_WRITE) {
        // A missing file appears here at once, still empty. An existing one keeps its old contents
        // until the stream ends and replaces them as a whole.
        return new SavingStream(files[path]);
    }
    return files.contains(path) ? fs::openMemoryStream(files[path].data(), files[path].size()) : nullptr;
}

void* MemoryDrive::ReadFileToMemory(char const* path, void* destination, uint64_t maxSize,
                                    uint64_t* outSize) {
    // The limit counts only for a caller's own buffer: 5 bytes don't go into a `maxSize` of 4, but
    // without a destination the block is made to fit.
    if (!files.contains(path) || (destination && maxSize < files[path].size())) {
        return nullptr;
    }
    std::string const& file = files[path];
    void* const block = destination ? destination : ovsMallocAlign(fs::System::blockAlignment, file.size());
    file.copy(static_cast<char*>(block), file.size());
    if (outSize) {
        *outSize = file.size();
    }
    return block;
}

fs::ErrorCode MemoryDrive::Rename(char const* oldPath, char const* newPath) {
    if (files.contains(oldPath)) {
        files[newPath] = files[oldPath];
    }
    return DelFile(oldPath);
}

fs::ErrorCode MemoryDrive::DelFile(char const* path) {
    return files.erase(path) ? fs::FS_ERROR_NONE : fs::FS_ERROR_FILE_NOT_FOUND;
}

fs::ErrorCode MemoryDrive::MakeDir(char const* path) {
    char parent[ovsMaxPath];
    if (!ovsPathGetDir(parent, path) || !folders.contains(parent)) {
        return fs::FS_ERROR_PATH_NOT_FOUND;
    }
    // A folder that is already there isn't inserted again, and `second` is then false.
    return folders.insert(path).second ? fs::FS_ERROR_NONE : fs::FS_ERROR_FILE_EXIST;
}

} // namespace support
