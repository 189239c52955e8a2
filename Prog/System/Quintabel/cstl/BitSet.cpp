#include "cstl/BitSet.h"

#include "mem/New.h"

#include <algorithm>

namespace cstl {

BitSet::BitSet(BitSet const& other) : BitSet() {
    if (other._bits && reset(other._bitCount)) {
        std::copy_n(other._bits, std::min(_byteCount, other._byteCount), _bits);
    }
}

BitSet::~BitSet() {
    mem::freeArray(mem::defaultPool(), _bits);
}

bool BitSet::reset(uint32_t bitCount) {
    auto* const bits = mem::createArray<uint8_t>(mem::defaultPool(), byteCountFor(bitCount));
    if (!bits) {
        return false;
    }
    mem::freeArray(mem::defaultPool(), _bits);
    _bitCount = bitCount;
    _byteCount = byteCountFor(bitCount);
    _bits = bits;
    return true;
}

void BitSet::set(uint32_t index, bool value) {
    if (index < _bitCount) {
        uint8_t& byte = _bits[index / bitsPerByte];
        byte = static_cast<uint8_t>(value ? byte | _mask(index) : byte & ~_mask(index));
    }
}

void BitSet::setAll(bool value) {
    std::fill_n(_bits, _byteCount, value ? 0xFF : 0);
}

} // namespace cstl
