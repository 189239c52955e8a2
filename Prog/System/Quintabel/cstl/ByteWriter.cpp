#include "cstl/ByteWriter.h"

#include "cstl/Varint.h"

namespace cstl {

ByteWriter& ByteWriter::writeVarint(uint64_t value) {
    uint8_t bytes[maxVarint64Size];
    size_t count = 0;
    for (; value >= varintMoreFlag; value >>= varintGroupBits) {
        bytes[count++] = static_cast<uint8_t>(value | varintMoreFlag);
    }
    bytes[count++] = static_cast<uint8_t>(value);
    return writeBytes(bytes, count);
}

ByteWriter& ByteWriter::writeZeros(size_t count) {
    if (std::byte* const destination = _claim(count)) {
        std::memset(destination, 0, count);
    }
    return *this;
}

void ByteWriter::_grow(size_t count) {
    _vector->resize(_position + count);
    _buffer = *_vector;
}

} // namespace cstl
