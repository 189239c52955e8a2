/*
 * Holds its own copy of received bytes and hands it out from one read position, which `Next` and
 * `Skip` both advance.
 */
#include "game/net/proto/BufferInputZeroStream.h"

#include "game/net/proto/StreamBuffer.h"

namespace net::proto {

BufferInputZeroStream::BufferInputZeroStream(std::span<std::byte const> bytes)
    : _buffer(detail::allocateBuffer(bytes.size())) {
    // Copies no more than the buffer holds, so nothing when it came back empty.
    std::ranges::copy(bytes.first(_buffer.size()), _buffer.begin());
}

BufferInputZeroStream::~BufferInputZeroStream() {
    detail::freeBuffer(_buffer);
}

bool BufferInputZeroStream::Next(void const** data, int* size) {
    return detail::takeRest(_buffer, _position, data, size);
}

bool BufferInputZeroStream::Skip(int count) {
    return detail::skip(_buffer, _position, count);
}

} // namespace net::proto
