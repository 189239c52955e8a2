#include "cstl/ByteReader.h"

#include "cstl/Varint.h"

namespace cstl {
namespace {

uint64_t readVarint(ByteReader& reader, unsigned bits) {
    VarintDecoder decoder(bits);
    auto status = VarintDecoder::Status::incomplete;
    while (status == VarintDecoder::Status::incomplete && !reader.atEnd()) {
        status = decoder.feed(reader.read<std::byte>());
    }
    if (status != VarintDecoder::Status::complete) {
        reader.fail();
        return 0;
    }
    return decoder.value();
}

} // namespace

std::string_view ByteReader::readCString() {
    size_t const length = asText(rest()).find('\0');
    if (length == std::string_view::npos) {
        fail();
        return {};
    }
    return readText(length + 1).substr(0, length);
}

uint64_t ByteReader::readVarint64() {
    return readVarint(*this, 64);
}

uint32_t ByteReader::readVarint32() {
    return static_cast<uint32_t>(readVarint(*this, 32));
}

ByteReader ByteReader::readBlock(uint64_t count) {
    ByteReader block(readBytes(count), _order);
    block._isOk = _isOk;
    return block;
}

ByteReader ByteReader::at(uint64_t position) const {
    ByteReader reader = *this;
    reader.seek(position);
    return reader;
}

bool ByteReader::skip(uint64_t count) {
    readBytes(count);
    return _isOk;
}

bool ByteReader::seek(uint64_t position) {
    if (position > _bytes.size()) {
        fail();
    }
    if (_isOk) {
        _position = static_cast<size_t>(position);
    }
    return _isOk;
}

bool ByteReader::align(size_t alignment) {
    return skip(paddingFor(_position, alignment));
}

void ByteReader::skipPadding(size_t alignment) {
    skip(std::min(paddingFor(_position, alignment), remaining()));
}

} // namespace cstl
