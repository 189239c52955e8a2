/*
 * Sets up the buffer the streams share and keeps skips within its bounds.
 */
#include "game/net/proto/StreamBuffer.h"

#include <algorithm>
#include <climits>

namespace net::proto::detail {

// Dividing and adding 1 gives one block for 0 or 15 bytes, and two for 16.
StreamBuffer::StreamBuffer(size_t size)
    : _blocks(mem::defaultPool(), size <= INT_MAX ? size / sizeof(Block) + 1 : 0),
      _size(_blocks.empty() ? 0 : size) {}

bool StreamBuffer::skip(int count) {
    size_t const wanted = _position + static_cast<size_t>(std::max(count, 0));
    _position = std::min(wanted, _size);
    return count >= 0 && wanted <= _size;
}

} // namespace net::proto::detail
