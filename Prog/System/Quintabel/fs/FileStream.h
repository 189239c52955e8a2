#pragma once

#include "cstl/WeakHandle.h"
#include "fs/Constants.h"

#include <memory>

namespace fs {

/// A synchronous byte stream. Reads and writes answer the number of bytes moved; values travel in the
/// machine's byte order. One thread at a time may use a stream.
class FILE_STREAM : public cstl::HandleTarget<FILE_STREAM> {
public:
    FILE_STREAM() = default;
    FILE_STREAM(FILE_STREAM const&) = delete;
    FILE_STREAM& operator=(FILE_STREAM const&) = delete;
    virtual ~FILE_STREAM() = default;

    /// Destroys the stream, which must have come from `new`.
    virtual bool Close() = 0;

    virtual uint64_t Tell() = 0;
    /// `origin` is a `SeekOrigin`. Answers the new position.
    virtual uint64_t Seek(int64_t offset, int origin) = 0;
    virtual bool IsEOF() = 0;
    virtual uint64_t GetFileSize() = 0;
    virtual bool Flush() = 0;

    virtual uint64_t ReadByte(uint8_t* out) { return Read(out, sizeof(*out)); }
    virtual uint64_t ReadWord(uint16_t* out) { return Read(out, sizeof(*out)); }
    virtual uint64_t ReadFloat(float* out) { return Read(out, sizeof(*out)); }
    virtual uint64_t ReadDWord(uint32_t* out) { return Read(out, sizeof(*out)); }
    virtual uint64_t Read(void* buffer, uint64_t size) = 0;
    /// Reads up to and including `terminator`, at most `size` - 1 bytes, and appends a zero byte.
    virtual uint64_t ReadString(char* buffer, unsigned size, int terminator) = 0;

    virtual uint64_t WriteByte(uint8_t value) { return Write(&value, sizeof(value)); }
    virtual uint64_t WriteWord(uint16_t value) { return Write(&value, sizeof(value)); }
    virtual uint64_t WriteFloat(float value) { return Write(&value, sizeof(value)); }
    virtual uint64_t WriteDWord(uint32_t value) { return Write(&value, sizeof(value)); }
    virtual uint64_t Write(void const* buffer, uint64_t size) = 0;
    /// For a stream whose `Write` translates what it is given: the bytes as they are.
    virtual uint64_t WriteRaw(void const* buffer, uint64_t size) { return Write(buffer, size); }
};

struct Closer {
    template <class T>
    void operator()(T* object) const {
        object->Close();
    }
};

/// The owner of a stream, reader or writer, which ends it with `Close`.
template <class T>
using Closing = std::unique_ptr<T, Closer>;

} // namespace fs
