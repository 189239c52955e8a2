#pragma once

#include "cstl/RefObject.h"
#include "cstl/WeakHandle.h"

#include <google/protobuf/io/zero_copy_stream.h>

#include <cstddef>
#include <span>

namespace net::proto {

/// Received bytes, for a message to be parsed from. Made with `new` or `cstl::makeRef`; one that no RefPtr
/// ever holds is deleted by its owner. One thread at a time.
class BufferInputZeroStream final : public google::protobuf::io::ZeroCopyInputStream,
                                    public cstl::RefObject,
                                    public cstl::HandleTarget<BufferInputZeroStream> {
public:
    /// Copies the bytes. The stream is empty when there is no memory for them.
    explicit BufferInputZeroStream(std::span<std::byte const> bytes);
    ~BufferInputZeroStream() override;

    /// All of them, read or not.
    std::span<std::byte const> bytes() const { return _buffer; }

    bool Next(void const** data, int* size) override;
    void BackUp(int count) override { _position -= static_cast<size_t>(count); }
    bool Skip(int count) override;
    int64_t ByteCount() const override { return static_cast<int64_t>(_position); }

private:
    std::span<std::byte> _buffer;
    size_t _position = 0;
};

} // namespace net::proto
