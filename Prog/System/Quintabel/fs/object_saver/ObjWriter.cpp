#include "fs/object_saver/ObjWriter.h"

#include "cstl/ByteReader.h"
#include "fs/FileBinWriter.h"

#include <algorithm>
#include <cstring>

namespace fs::object_saver {
namespace {

size_t numbersIn(FieldKind kind) {
    return kind == FieldKind::Vector3 ? 3 : kind == FieldKind::Vector2 ? 2 : 1;
}

} // namespace

bool IObjWriter::writeRecords(void const* source, size_t count, size_t targetSize, size_t sourceSize) {
    if (targetSize == sourceSize) {
        return writeBytes(source, count * sourceSize);
    }
    size_t const kept = std::min(targetSize, sourceSize);
    for (size_t index = 0; index < count; ++index) {
        if (!writeBytes(static_cast<std::byte const*>(source) + index * sourceSize, kept) ||
            !writeZeros(targetSize - kept)) {
            return false;
        }
    }
    return true;
}

bool IObjWriter::align(uint32_t alignment) {
    return alignment < 2 || writeZeros(cstl::paddingFor(getPosition() - _start, alignment));
}

ObjWriter::ObjWriter(FILE_BIN_WRITER& stream, PlatformInfo const& platform)
    : IObjWriter(platform, stream.Tell()), _stream(stream) {}

bool ObjWriter::writeValues(void const* source, FieldKind kind, size_t count) {
    size_t const sourceSize = _fieldSizeCurrentPlatform[static_cast<size_t>(kind)];
    size_t const targetSize = platform().sizeOf(kind);
    if (sourceSize == targetSize && !platform().hasOtherByteOrder) {
        return writeBytes(source, count * sourceSize);
    }
    size_t const numbers = numbersIn(kind);
    size_t const numberSize = sourceSize / numbers;
    // An integer takes the target's width, whereas a vector keeps its components and is padded.
    size_t const targetNumberSize = numbers == 1 ? targetSize : numberSize;
    auto const* next = static_cast<std::byte const*>(source);
    bool isOk = numbers * targetNumberSize <= targetSize;
    for (size_t index = 0; isOk && index < count; ++index) {
        for (size_t number = 0; isOk && number < numbers; ++number, next += numberSize) {
            isOk = _writeNumber(next, numberSize, targetNumberSize);
        }
        isOk = isOk && writeZeros(targetSize - numbers * targetNumberSize);
    }
    return isOk;
}

bool ObjWriter::writeBytes(void const* source, size_t count) {
    return _stream.WriteRaw(source, count) == count;
}

bool ObjWriter::writeZeros(size_t count) {
    for (; count > 0; --count) {
        if (_stream.WriteByte(0) == 0) {
            return false;
        }
    }
    return true;
}

bool ObjWriter::writeDWord(uint32_t value) {
    return _stream.WriteDWord(value) == sizeof(value);
}

bool ObjWriter::writeDWordAt(uint32_t value, uint64_t position) {
    return _stream.WriteDWordAt(value, position) == sizeof(value);
}

uint64_t ObjWriter::getPosition() {
    return _stream.Tell();
}

bool ObjWriter::_writeNumber(std::byte const* source, size_t sourceSize, size_t targetSize) {
    uint64_t value = 0;
    std::memcpy(&value, source, sourceSize);
    switch (targetSize) {
    case sizeof(uint8_t):
        return _stream.WriteByte(static_cast<uint8_t>(value)) == targetSize;
    case sizeof(uint16_t):
        return _stream.WriteWord(static_cast<uint16_t>(value)) == targetSize;
    case sizeof(uint32_t):
        return writeDWord(static_cast<uint32_t>(value));
    case sizeof(uint64_t):
        return _stream.WriteQWord(value) == targetSize;
    default:
        return false;
    }
}

} // namespace fs::object_saver
