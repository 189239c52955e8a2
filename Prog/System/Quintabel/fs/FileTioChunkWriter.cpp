/*
 * Writes chunks whose header holds the offset of their end. For a value chunk that is worked out
 * beforehand; for one opened by `BeginChunk` it is known only in `EndChunk`, which goes back to
 * write it, so the stream must be able to seek.
 */
#include "fs/FileTioChunkWriter.h"

#include <cstring>

namespace fs {

FILE_TIO_CHUNK_WRITER* FILE_TIO_CHUNK_WRITER::Wrap(FILE_STREAM* inner) {
    return inner ? new (std::nothrow) FILE_TIO_CHUNK_WRITER(inner) : nullptr;
}

void FILE_TIO_CHUNK_WRITER::BeginChunk(int tag, TioChunkHeader* mark, uint32_t extra) {
    *mark = {static_cast<uint16_t>(tag), static_cast<uint32_t>(Tell()), extra};
    // Until `EndChunk` runs, `mark->end` holds the chunk's start, and the same number fills the
    // place of the end in the stream.
    _writeTagAndEnd(tag, mark->end);
    if (mark->hasExtra()) {
        inner().WriteDWord(extra);
    }
}

void FILE_TIO_CHUNK_WRITER::EndChunk(TioChunkHeader* mark) {
    uint32_t const start = mark->end;
    mark->end = static_cast<uint32_t>(Tell());
    Seek(start, FS_SEEK_SET);
    // Overwrites the tag and the end only; an `extra` behind them stays.
    _writeTagAndEnd(mark->tag, mark->end);
    Seek(mark->end, FS_SEEK_SET);
}

void FILE_TIO_CHUNK_WRITER::WriteDWordChunk(int id, uint32_t value) {
    _writeValueHeader(id | TioChunkHeader::dwordKind, sizeof(value));
    inner().WriteDWord(value);
}

void FILE_TIO_CHUNK_WRITER::WriteStringChunk(int id, char const* text) {
    if (text) {
        _writeValueHeader(id | TioChunkHeader::stringKind, std::strlen(text) + 1);
        WriteString(text);
    }
}

void FILE_TIO_CHUNK_WRITER::_writeTagAndEnd(int tag, uint64_t end) {
    inner().WriteWord(static_cast<uint16_t>(tag));
    inner().WriteDWord(static_cast<uint32_t>(end));
}

void FILE_TIO_CHUNK_WRITER::_writeValueHeader(int tag, size_t payloadSize) {
    if ((tag & TioChunkHeader::containerFlag) == 0) {
        _writeTagAndEnd(tag, Tell() + TioChunkHeader::shortSize + payloadSize);
    }
}

} // namespace fs
