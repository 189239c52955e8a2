#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>

namespace cstl {

/// Bits in bytes, least significant bit first. A free-standing set owns its bytes, which lie in the default
/// pool. One in a data image designates bytes of that image, and so must never be reset.
class BitSet {
public:
    /// What `operator[]` gives for writing.
    class Bit {
    public:
        Bit(BitSet& set, uint32_t index) : _set(set), _index(index) {}

        operator bool() const { return _set.test(_index); }

        Bit& operator=(bool value) {
            _set.set(_index, value);
            return *this;
        }

    private:
        BitSet& _set;
        uint32_t _index;
    };

    static constexpr uint32_t bitsPerByte = 8;

    /// A set always has a spare byte when its bits fill the last one.
    static constexpr uint32_t byteCountFor(uint32_t bitCount) { return bitCount / bitsPerByte + 1; }

    constexpr BitSet() : _bitCount(0), _byteCount(0), _bits(nullptr) {}
    explicit BitSet(uint32_t bitCount) : BitSet() { reset(bitCount); }
    BitSet(BitSet const& other);
    BitSet& operator=(BitSet const&) = delete;
    ~BitSet();

    template <ImageInput Input>
    explicit BitSet(Input& in) {
        IMAGE_LAYOUT(BitSet, 12, (_bitCount, 0), (_byteCount, 4), (_bits, 8));
        in.relocateArray(_bits, _byteCount);
        in.require(_bitCount <= uint64_t{_byteCount} * bitsPerByte, "more bits than bytes");
        in.record(this);
    }

    /// Makes it `bitCount` clear bits. Running out of memory changes nothing.
    bool reset(uint32_t bitCount);

    uint32_t size() const { return _bitCount; }
    uint32_t byteCount() const { return _byteCount; }
    uint8_t const* bytes() const { return _bits; }

    /// Bits past the end read as clear and cannot be set.
    bool test(uint32_t index) const {
        return index < _bitCount && (_bits[index / bitsPerByte] & _mask(index)) != 0;
    }
    void set(uint32_t index, bool value = true);
    /// Spare bits included.
    void setAll(bool value);

    bool operator[](uint32_t index) const { return test(index); }
    Bit operator[](uint32_t index) { return {*this, index}; }

private:
    friend builder::Image;

    static constexpr uint8_t _mask(uint32_t index) {
        return static_cast<uint8_t>(1u << (index % bitsPerByte));
    }

    uint32_t _bitCount;
    uint32_t _byteCount;
    uint8_t* _bits;
};

} // namespace cstl
