/*
 * Gathers written bytes in a buffer and hands them to the stream in blocks of up to 131072 bytes.
 * The logical position is the count already passed on plus what is still buffered.
 */
#include "datacompile/ext/fs/Writer_fs_FileBinWriter.h"

#include "fs/FileStream.h"

#include <algorithm>

namespace datacompile::ext::fs {

Writer_fs_FileBinWriter::Writer_fs_FileBinWriter(::fs::FILE_STREAM& stream) : _stream(stream) {
    _buffer.reserve(bufferSize);
}

void Writer_fs_FileBinWriter::write(void const* data, size_t size) {
    auto const* bytes = static_cast<std::byte const*>(data);
    while (size > 0) {
        size_t const piece = std::min(size, bufferSize - _buffer.size());
        _buffer.insert(_buffer.end(), bytes, bytes + piece);
        bytes += piece;
        size -= piece;
        if (_buffer.size() == bufferSize) {
            _flush();
        }
    }
}

void Writer_fs_FileBinWriter::setPosition(uint32_t position) {
    // Buffered bytes belong to the old position, so they must leave before the seek.
    _flush();
    _stream.Seek(position, ::fs::FS_SEEK_SET);
    _passed = position;
}

void Writer_fs_FileBinWriter::_flush() {
    if (!_buffer.empty()) {
        _stream.Write(_buffer.data(), _buffer.size());
        // Taken before the buffer is cleared, since `getPosition` adds its size.
        _passed = getPosition();
        _buffer.clear();
    }
}

} // namespace datacompile::ext::fs
