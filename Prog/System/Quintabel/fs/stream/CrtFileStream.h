#pragma once

#include "fs/stream/Stream.h"

#include <cstdio>

namespace fs::stream {

/// A stream over a file of the C library. It logs every failure.
class CrtFileStream final : public Stream {
public:
    /// `mode` is an `OpenMode`.
    CrtFileStream(char const* path, int mode);
    ~CrtFileStream() override;

    bool isOpen() const { return _file != nullptr; }

    uint32_t read(void* buffer, uint32_t size) override;
    uint32_t write(void const* buffer, uint32_t size) override;
    bool flush() override { return _file && std::fflush(_file) == 0; }
    bool isEof() override { return !_file || std::feof(_file); }
    uint64_t tell() override { return _file ? ftello(_file) : 0; }
    uint64_t seek(int64_t offset, int origin) override;

private:
    std::FILE* _file = nullptr;
};

} // namespace fs::stream
