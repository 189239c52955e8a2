#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>

namespace cstl {

// A varint holds seven bits in each byte, low group first; the top bit says that another byte follows.
inline constexpr unsigned varintGroupBits = 7;
inline constexpr uint8_t varintMoreFlag = 0x80;
inline constexpr size_t maxVarint32Size = 5;
inline constexpr size_t maxVarint64Size = 10;

constexpr size_t varintSize(uint64_t value) {
    return (std::bit_width(value | 1) + varintGroupBits - 1) / varintGroupBits;
}

/// Decodes one varint a byte at a time, for streams that may be split anywhere.
class VarintDecoder {
public:
    enum class Status { incomplete, complete, overflow };

    /// `bits` is the width that the value must fit in.
    explicit constexpr VarintDecoder(unsigned bits = 32) : _bits(bits) {}

    /// After any answer but `incomplete`, call `reset` before feeding more.
    constexpr Status feed(std::byte byte) {
        uint64_t const group = static_cast<uint8_t>(byte) & ~varintMoreFlag;
        bool const hasMore = (static_cast<uint8_t>(byte) & varintMoreFlag) != 0;
        unsigned const bitsLeft = _bits - _shift;
        if (bitsLeft <= varintGroupBits && (hasMore || (group >> bitsLeft) != 0)) {
            return Status::overflow;
        }
        _value |= group << _shift;
        if (!hasMore) {
            return Status::complete;
        }
        _shift += varintGroupBits;
        return Status::incomplete;
    }

    constexpr uint64_t value() const { return _value; }
    constexpr void reset() { *this = VarintDecoder(_bits); }

private:
    uint64_t _value = 0;
    unsigned _shift = 0;
    unsigned _bits;
};

} // namespace cstl
