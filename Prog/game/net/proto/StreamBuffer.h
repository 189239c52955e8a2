#pragma once

#include "mem/PoolArray.h"

#include <cstddef>
#include <span>

namespace net::proto::detail {

/// What the two streams have in common: zeroed bytes in the default pool, and a position in them.
class StreamBuffer {
public:
    /// Empty when there is no memory, or when protobuf could not count so far. Otherwise it has an address
    /// even for a size of 0, since scripts pass that on.
    explicit StreamBuffer(size_t size);

    std::span<std::byte> bytes() const { return std::as_writable_bytes(_blocks.span()).first(_size); }
    size_t position() const { return _position; }

    /// Hands out everything from the position on; false when that is nothing.
    template <class Void>
    bool takeRest(Void** data, int* size) {
        std::span<std::byte> const rest = bytes().subspan(std::exchange(_position, _size));
        *data = rest.data();
        *size = static_cast<int>(rest.size());
        return !rest.empty();
    }

    void backUp(int count) { _position -= static_cast<size_t>(count); }

    /// Stops at the end, and tells whether it got all the way.
    bool skip(int count);

private:
    struct alignas(16) Block {
        std::byte bytes[16];
    };

    mem::PoolArray<Block> _blocks;
    size_t _size;
    size_t _position = 0;
};

} // namespace net::proto::detail
