#include "fs/stream/CrtFileStream.h"

#include "ovs/Log.h"

namespace fs::stream {
namespace {

constexpr char logChannel[] = "fs::stream::CrtFileStream";

} // namespace

CrtFileStream::CrtFileStream(char const* path, int mode) {
    if (mode == Read || mode == Write) {
        _file = std::fopen(path, mode == Read ? "rb" : "wb+");
    }
    if (!_file) {
        OVS_LOG_ERROR(logChannel) << "Can't open file (mode: " << (mode == Read ? "read" : "write")
                                  << "):" << path;
    }
}

CrtFileStream::~CrtFileStream() {
    if (_file && std::fclose(_file) != 0) {
        OVS_LOG_ERROR(logChannel) << "Can't close file";
    }
}

uint32_t CrtFileStream::read(void* buffer, uint32_t size) {
    if (!_file) {
        OVS_LOG_ERROR(logChannel) << "Can't read from file: invalid handle";
        return 0;
    }
    if (size == 0) {
        OVS_LOG_ERROR(logChannel) << "Trying to read 0 bytes from file stream";
        return 0;
    }
    return static_cast<uint32_t>(std::fread(buffer, 1, size, _file));
}

uint32_t CrtFileStream::write(void const* buffer, uint32_t size) {
    if (!_file) {
        OVS_LOG_ERROR(logChannel) << "Can't write to file: bad file handle";
        return 0;
    }
    if (size == 0) {
        OVS_LOG_ERROR(logChannel) << "Trying to write 0 bytes";
        return 0;
    }
    auto const written = static_cast<uint32_t>(std::fwrite(buffer, 1, size, _file));
    if (written != size) {
        OVS_LOG_ERROR(logChannel) << "Written " << written << " bytes instead of " << size;
    }
    return written;
}

uint64_t CrtFileStream::seek(int64_t offset, int origin) {
    constexpr int whence[] = {SEEK_CUR, SEEK_END, SEEK_SET};
    bool const moves = offset != 0 || origin != FromCurrent;
    if (_file && moves && origin >= FromCurrent && origin <= FromStart) {
        fseeko(_file, offset, whence[origin]);
    }
    return tell();
}

} // namespace fs::stream
