/*
 * Owns a buffer of fixed size for a message to be written into; `Next` and `Skip` both advance
 * `_used`, which marks where the written part ends.
 */
#include "game/net/proto/BufferOutputZeroStream.h"

#include "game/net/proto/StreamBuffer.h"

namespace net::proto {

BufferOutputZeroStream::BufferOutputZeroStream(size_t capacity) : _buffer(detail::allocateBuffer(capacity)) {}

BufferOutputZeroStream::~BufferOutputZeroStream() {
    detail::freeBuffer(_buffer);
}

bool BufferOutputZeroStream::Next(void** data, int* size) {
    return detail::takeRest(_buffer, _used, data, size);
}

bool BufferOutputZeroStream::Skip(int count) {
    return detail::skip(_buffer, _used, count);
}

} // namespace net::proto
