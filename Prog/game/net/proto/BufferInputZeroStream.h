#pragma once

#include "cstl/RefObject.h"
#include "cstl/WeakHandle.h"
#include "game/net/proto/StreamBuffer.h"

#include <google/protobuf/io/zero_copy_stream.h>

#include <algorithm>

namespace net::proto {

/// Received bytes, for a message to be parsed from. Made with `new` or `cstl::makeRef`; one that no RefPtr
/// ever holds is deleted by its owner. One thread at a time.
class BufferInputZeroStream final : public google::protobuf::io::ZeroCopyInputStream,
                                    public cstl::RefObject,
                                    public cstl::HandleTarget<BufferInputZeroStream> {
public:
    /// Copies the bytes. The stream is empty when there is no memory for them.
    explicit BufferInputZeroStream(std::span<std::byte const> bytes) : _buffer(bytes.size()) {
        std::ranges::copy(bytes.first(_buffer.bytes().size()), _buffer.bytes().begin());
    }

    /// All of them, read or not.
    std::span<std::byte const> bytes() const { return _buffer.bytes(); }

    bool Next(void const** data, int* size) override { return _buffer.takeRest(data, size); }
    void BackUp(int count) override { _buffer.backUp(count); }
    bool Skip(int count) override { return _buffer.skip(count); }
    int64_t ByteCount() const override { return static_cast<int64_t>(_buffer.position()); }

private:
    detail::StreamBuffer _buffer;
};

} // namespace net::proto
