#pragma once

#include <cstddef>
#include <cstdint>

namespace fs::stream {

/// A small byte stream for tools, apart from the mount table and the drives. One thread at a time may use it.
class Stream {
public:
    enum Origin : int { FromCurrent, FromEnd, FromStart };

    Stream() = default;
    Stream(Stream const&) = delete;
    Stream& operator=(Stream const&) = delete;
    virtual ~Stream() = default;

    /// Both answer the number of bytes moved.
    virtual uint32_t read(void* buffer, uint32_t size) = 0;
    virtual uint32_t write(void const* buffer, uint32_t size) = 0;
    virtual bool flush() = 0;
    virtual bool isEof() = 0;
    virtual uint64_t tell() = 0;
    /// Answers the position afterwards, which is the old one when the seek was refused.
    virtual uint64_t seek(int64_t offset, int origin) = 0;
};

enum OpenMode : int {
    Read,
    Write, ///< creates or empties the file, which can be read as well
};

/// The machine's path for `path`: "APP:" stands for the application's folder, and anything else is taken as
/// it is. False for a "HOST:" path, and when the result does not fit.
bool resolvePath(char const* path, char* out, size_t outSize);

/// Opens the file that `resolvePath` names. The caller deletes the stream; null on failure.
Stream* openFile(char const* path, int mode);

} // namespace fs::stream
