#pragma once

#include "fs/StreamAdapter.h"

namespace fs {

/// Writes fixed-size values in either byte order. An aligned writer first pads with zeros to a multiple of
/// the value's size.
class FILE_BIN_WRITER final : public WritingAdapter {
public:
    enum ByteOrder : unsigned { LittleEndian, BigEndian };

    /// The writer owns `inner`; when the answer is null, the caller still does.
    static FILE_BIN_WRITER* Wrap(FILE_STREAM* inner, unsigned byteOrder, bool aligned);

    /// Pads to the next multiple of `alignment`; false when that is below 1.
    bool Align(int alignment);

    uint64_t WriteByte(uint8_t value) override { return WriteRaw(&value, sizeof(value)); }
    uint64_t WriteWord(uint16_t value) override { return _writeValue(&value, sizeof(value)); }
    uint64_t WriteFloat(float value) override { return _writeValue(&value, sizeof(value)); }
    uint64_t WriteDWord(uint32_t value) override { return _writeValue(&value, sizeof(value)); }
    uint64_t WriteQWord(uint64_t value) { return _writeValue(&value, sizeof(value)); }

    /// Patches an earlier value, and leaves the position where it was.
    uint64_t WriteDWordAt(uint32_t value, uint64_t offset);

private:
    FILE_BIN_WRITER(FILE_STREAM* inner, bool bigEndian, bool aligned)
        : WritingAdapter(inner), _bigEndian(bigEndian), _aligned(aligned) {}

    /// May reorder the bytes of `value`.
    uint64_t _writeValue(void* value, int size);

    bool _bigEndian;
    bool _aligned;
};

} // namespace fs
