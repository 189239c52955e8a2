#pragma once

#include "cstl/ByteReader.h"

namespace net::core::detail {

/// A 32-bit header field in the order in which it travels.
class BigEndianWord {
public:
    static constexpr size_t size = sizeof(uint32_t);

    explicit BigEndianWord(uint32_t value)
        : _stored(std::endian::native == std::endian::big ? value : cstl::byteSwapped(value)) {}

    cstl::Bytes bytes() const { return cstl::asBytes(&_stored, size); }

    bool startsPacket(cstl::Bytes packet) const {
        return packet.size() >= size && std::ranges::equal(packet.first(size), bytes());
    }

private:
    uint32_t _stored;
};

} // namespace net::core::detail
