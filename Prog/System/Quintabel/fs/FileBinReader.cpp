#include "fs/FileBinReader.h"

namespace fs {

FILE_BIN_READER* FILE_BIN_READER::OpenMem(void const* data, uint64_t size, bool aligned) {
    Closing<FILE_STREAM_MEM> memory(openMemoryStream(data, size));
    FILE_BIN_READER* const reader = Wrap(memory.get(), aligned);
    if (reader) {
        reader->_memory = memory.release();
    }
    return reader;
}

FILE_BIN_READER* FILE_BIN_READER::Wrap(FILE_STREAM* inner, bool aligned) {
    return inner ? new (std::nothrow) FILE_BIN_READER(inner, aligned) : nullptr;
}

bool FILE_BIN_READER::Align(int alignment) {
    if (alignment < 1) {
        return false;
    }
    if (int const padding = paddingTo(alignment)) {
        Seek(padding, FS_SEEK_CUR);
    }
    return true;
}

uint64_t FILE_BIN_READER::_readValue(void* out, int size) {
    if (_aligned) {
        Align(size);
    }
    return Read(out, size);
}

} // namespace fs
