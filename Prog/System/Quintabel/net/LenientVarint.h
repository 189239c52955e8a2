#pragma once

#include "cstl/ByteReader.h"
#include "cstl/Varint.h"

namespace net {

/// Decodes a varint as our peers do: it may be of any length, and bits beyond the 32nd are dropped.
/// `Shift` is the type that counts bits; in a narrow one the count wraps.
template <class Shift = uint64_t>
class LenientVarint {
public:
    /// True when `byte` was the last one.
    bool feed(std::byte byte) {
        auto const bits = static_cast<uint32_t>(byte);
        if (_shift < 32) {
            _value |= (bits & ~uint32_t{cstl::varintMoreFlag}) << _shift;
        }
        _shift += cstl::varintGroupBits;
        return (bits & cstl::varintMoreFlag) == 0;
    }

    uint32_t value() const { return _value; }

private:
    uint32_t _value = 0;
    Shift _shift = 0;
};

/// Fails the reader, and gives 0, when the bytes end before the varint does.
inline uint32_t readLenientVarint(cstl::ByteReader& reader) {
    LenientVarint<> varint;
    while (!varint.feed(reader.read<std::byte>())) {
    }
    return reader.ok() ? varint.value() : 0;
}

} // namespace net
