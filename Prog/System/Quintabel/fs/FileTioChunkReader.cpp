/*
 * Reads chunk headers field by field from an inner stream, and text payloads right behind them.
 * Each read moves the stream on, so a payload has to be taken or skipped before the next header.
 */
#include "fs/FileTioChunkReader.h"

namespace fs {

FILE_TIO_CHUNK_READER* FILE_TIO_CHUNK_READER::OpenMem(void const* data, uint64_t size) {
    FILE_STREAM* const memory = openMemoryStream(data, size);
    FILE_TIO_CHUNK_READER* const reader = Wrap(memory);
    if (memory && !reader) {
        // `Wrap` takes no ownership when it fails, so the stream is closed here.
        memory->Close();
    }
    return reader;
}

FILE_TIO_CHUNK_READER* FILE_TIO_CHUNK_READER::Wrap(FILE_STREAM* inner) {
    return inner ? new (std::nothrow) FILE_TIO_CHUNK_READER(inner) : nullptr;
}

bool FILE_TIO_CHUNK_READER::ReadHeader(TioChunkHeader* header) {
    *header = {};
    // The tag is read first because it decides whether `extra` follows.
    return inner().ReadWord(&header->tag) == sizeof(header->tag) &&
           inner().ReadDWord(&header->end) == sizeof(header->end) &&
           (!header->hasExtra() || inner().ReadDWord(&header->extra) == sizeof(header->extra));
}

bool FILE_TIO_CHUNK_READER::ReadStringChunk(int id, char* buffer, unsigned size) {
    TioChunkHeader header;
    return ReadHeader(&header) && header.tag == (id | TioChunkHeader::stringKind) &&
           ReadString(buffer, size, 0) > 0;
}

} // namespace fs
