#pragma once

#include "fs/StreamAdapter.h"
#include "fs/TioChunk.h"

namespace fs {

/// Writes tagged chunks. Their headers take the byte order of the inner stream.
class FILE_TIO_CHUNK_WRITER final : public WritingAdapter {
public:
    /// The writer owns `inner`; when the answer is null, the caller still does.
    static FILE_TIO_CHUNK_WRITER* Wrap(FILE_STREAM* inner);

    /// Opens a chunk, which `EndChunk` closes by the same mark. `extra` is stored only when the tag calls for
    /// it.
    void BeginChunk(int tag, TioChunkHeader* mark, uint32_t extra = 0);
    void EndChunk(TioChunkHeader* mark);

    /// Whole value chunks. An id with the container flag gives the bare value, without a header.
    void WriteDWordChunk(int id, uint32_t value);
    void WriteStringChunk(int id, char const* text);

private:
    explicit FILE_TIO_CHUNK_WRITER(FILE_STREAM* inner) : WritingAdapter(inner) {}

    void _writeTagAndEnd(int tag, uint64_t end);
    void _writeValueHeader(int tag, size_t payloadSize);
};

} // namespace fs
