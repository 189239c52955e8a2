#pragma once

#include "game/net/proto/StreamBuffer.h"

#include <google/protobuf/io/zero_copy_stream.h>

namespace net::proto {

/// A zeroed buffer for a message to be serialised into. It never grows, so it is sized from the message.
/// One thread at a time.
class BufferOutputZeroStream : public google::protobuf::io::ZeroCopyOutputStream {
public:
    /// The capacity is 0 when there is no memory.
    explicit BufferOutputZeroStream(size_t capacity) : _buffer(capacity) {}

    std::span<std::byte> buffer() const { return _buffer.bytes(); }

    /// What has been written.
    std::span<std::byte> bytes() const { return buffer().first(_buffer.position()); }

    bool Next(void** data, int* size) override { return _buffer.takeRest(data, size); }
    void BackUp(int count) override { _buffer.backUp(count); }
    int64_t ByteCount() const override { return static_cast<int64_t>(_buffer.position()); }

    /// Stops at the capacity, and tells whether it got all the way.
    bool Skip(int count) { return _buffer.skip(count); }

private:
    detail::StreamBuffer _buffer;
};

} // namespace net::proto
