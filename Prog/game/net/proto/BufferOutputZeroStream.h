#pragma once

#include <google/protobuf/io/zero_copy_stream.h>

#include <cstddef>
#include <span>

namespace net::proto {

/// A zeroed buffer for a message to be serialised into. It never grows, so it is sized from the message.
/// One thread at a time.
class BufferOutputZeroStream : public google::protobuf::io::ZeroCopyOutputStream {
public:
    /// The capacity is 0 when there is no memory.
    explicit BufferOutputZeroStream(size_t capacity);
    ~BufferOutputZeroStream() override;

    std::span<std::byte> buffer() const { return _buffer; }

    /// What has been written.
    std::span<std::byte> bytes() const { return _buffer.first(_used); }

    bool Next(void** data, int* size) override;
    void BackUp(int count) override { _used -= static_cast<size_t>(count); }
    int64_t ByteCount() const override { return static_cast<int64_t>(_used); }

    /// Stops at the capacity, and tells whether it got all the way.
    bool Skip(int count);

private:
    std::span<std::byte> _buffer;
    size_t _used = 0;
};

} // namespace net::proto
