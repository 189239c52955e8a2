#pragma once

#include "platform/base/Object.h"
#include "platform/base/Result.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Tizen::Base {

/// Bytes of a fixed capacity, of which those below the limit are in use.
class ByteBuffer : public Object {
public:
    /// Zero-filled, with the limit at the capacity.
    result Construct(int capacity);
    /// Holds a copy of the `length` bytes at `bytes + offset`; fails when they exceed `capacity`.
    result Construct(void const* bytes, int offset, int length, int capacity);

    int GetCapacity() const { return static_cast<int>(_bytes.size()); }
    int GetLimit() const { return _limit; }
    result SetLimit(int limit);
    /// Makes the whole capacity available again.
    void Clear() { _limit = GetCapacity(); }

    result GetByte(int index, std::uint8_t& value) const;
    std::uint8_t const* GetPointer() const { return _bytes.data(); }
    /// The bytes below the limit.
    std::span<std::uint8_t> GetBytes() { return std::span(_bytes).first(_limit); }

private:
    std::vector<std::uint8_t> _bytes;
    int _limit = 0;
};

} // namespace Tizen::Base
