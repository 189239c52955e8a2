#include "fs/FileBinWriter.h"

#include <algorithm>

namespace fs {

FILE_BIN_WRITER* FILE_BIN_WRITER::Wrap(FILE_STREAM* inner, unsigned byteOrder, bool aligned) {
    return inner ? new (std::nothrow) FILE_BIN_WRITER(inner, byteOrder == BigEndian, aligned) : nullptr;
}

bool FILE_BIN_WRITER::Align(int alignment) {
    if (alignment < 1) {
        return false;
    }
    for (int padding = paddingTo(alignment); padding > 0; --padding) {
        WriteByte(0);
    }
    return true;
}

uint64_t FILE_BIN_WRITER::WriteDWordAt(uint32_t value, uint64_t offset) {
    uint64_t const position = Tell();
    Seek(offset, FS_SEEK_SET);
    uint64_t const written = WriteDWord(value);
    Seek(position, FS_SEEK_SET);
    return written;
}

uint64_t FILE_BIN_WRITER::_writeValue(void* value, int size) {
    auto* const bytes = static_cast<uint8_t*>(value);
    if (_bigEndian) {
        std::reverse(bytes, bytes + size);
    }
    if (_aligned) {
        Align(size);
    }
    return WriteRaw(bytes, size);
}

} // namespace fs
