#pragma once

#include "fs/StreamAdapter.h"
#include "fs/TioChunk.h"

namespace fs {

/// Reads tagged chunks: take a header, then read its payload or seek to its end.
class FILE_TIO_CHUNK_READER final : public ReadingAdapter {
public:
    /// `data` is not copied. Null when memory runs out.
    static FILE_TIO_CHUNK_READER* OpenMem(void const* data, uint64_t size);
    /// The reader owns `inner`; when the answer is null, the caller still does.
    static FILE_TIO_CHUNK_READER* Wrap(FILE_STREAM* inner);

    /// False when the stream ends inside the header. The end offset is as stored, and unchecked.
    bool ReadHeader(TioChunkHeader* header);
    /// Reads a text chunk with the given id. On a different tag its header stays consumed.
    bool ReadStringChunk(int id, char* buffer, unsigned size);

private:
    explicit FILE_TIO_CHUNK_READER(FILE_STREAM* inner) : ReadingAdapter(inner) {}
};

} // namespace fs
