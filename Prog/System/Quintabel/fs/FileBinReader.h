#pragma once

#include "fs/StreamAdapter.h"

namespace fs {

/// Reads fixed-size values. An aligned reader first skips to a multiple of the value's size.
class FILE_BIN_READER final : public ReadingAdapter {
public:
    /// `data` is not copied, and may be null until `InitRead`. Null when memory runs out.
    static FILE_BIN_READER* OpenMem(void const* data, uint64_t size, bool aligned);
    /// The reader owns `inner`; when the answer is null, the caller still does.
    static FILE_BIN_READER* Wrap(FILE_STREAM* inner, bool aligned);

    /// Starts over on other memory. False unless the reader came from `OpenMem`.
    bool InitRead(void const* data, uint64_t size) { return _memory && _memory->InitRead(data, size); }

    /// Skips to the next multiple of `alignment`; false when that is below 1.
    bool Align(int alignment);

    uint64_t ReadWord(uint16_t* out) override { return _readValue(out, sizeof(*out)); }
    uint64_t ReadFloat(float* out) override { return _readValue(out, sizeof(*out)); }
    uint64_t ReadDWord(uint32_t* out) override { return _readValue(out, sizeof(*out)); }
    /// Never aligns. True when all eight bytes came.
    bool ReadQWord(uint64_t* out) { return Read(out, sizeof(*out)) == sizeof(*out); }

private:
    FILE_BIN_READER(FILE_STREAM* inner, bool aligned) : ReadingAdapter(inner), _aligned(aligned) {}

    uint64_t _readValue(void* out, int size);

    FILE_STREAM_MEM* _memory = nullptr;
    bool _aligned;
};

} // namespace fs
