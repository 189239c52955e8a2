#pragma once

#include "cstl/ByteReader.h"
#include "mem/PoolArray.h"

namespace net::core::detail {

/// Collects messages of known length from the chunks of a byte stream, for the framing layers.
/// A message that lies whole in one chunk is not copied, and only a long one in pieces allocates.
class MessageAssembler {
public:
    static constexpr size_t inlineCapacity = 8192;

    enum class Status { Incomplete, Complete, OutOfMemory };

    /// Takes what the message still lacks of its `length` from the front of `chunk`. When that completes it,
    /// `message` receives its bytes, which last until the next call.
    Status collect(cstl::Bytes& chunk, size_t length, mem::PoolPtr const& pool, cstl::Bytes& message);

    /// Forgets a partial message and frees the buffer of the long ones.
    void reset();

private:
    std::span<std::byte> _storage() { return _heap.empty() ? std::span<std::byte>(_inline) : _heap.span(); }

    std::byte _inline[inlineCapacity];
    mem::PoolArray<std::byte> _heap;
    size_t _filled = 0;
};

} // namespace net::core::detail
