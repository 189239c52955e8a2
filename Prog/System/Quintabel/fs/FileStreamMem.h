#pragma once

#include "fs/FileStream.h"

#include <vector>

namespace fs {

/// A stream that either reads a block of memory, or collects written bytes in a chain of blocks of its own.
/// It starts closed. An operation that does not suit its mode changes nothing and answers 0 or false.
class FILE_STREAM_MEM : public FILE_STREAM {
public:
    FILE_STREAM_MEM() = default;
    ~FILE_STREAM_MEM() override { _reset(); }

    /// Reads `data`, which is not copied. Drops whatever was written.
    bool InitRead(void const* data, uint64_t size);
    /// Makes a closed stream a writing one whose blocks hold at least `blockSize` bytes. False in any other
    /// mode; a writing stream then drops its bytes and becomes closed.
    bool InitWrite(uint64_t blockSize);

    bool Close() override;
    uint64_t Tell() override { return _position; }
    /// The position may lie beyond the end. A write there fills the gap with zeros.
    uint64_t Seek(int64_t offset, int origin) override;
    bool IsEOF() override { return _position >= _size; }
    uint64_t GetFileSize() override { return _size; }
    bool Flush() override { return true; }
    uint64_t Read(void* buffer, uint64_t size) override;
    uint64_t ReadString(char* buffer, unsigned size, int terminator) override;
    uint64_t Write(void const* buffer, uint64_t size) override;

    /// These three hand out what was written.
    virtual uint64_t SaveToFile(char const* path);
    virtual uint64_t WriteTo(FILE_STREAM* destination);
    /// Copies the first `count` bytes; 0 means all.
    virtual bool FillMemoryPtr(void* destination, uint64_t count);

private:
    enum class Mode { Closed, Reading, Writing };

    struct Block {
        uint8_t* data;
        uint64_t start; ///< the stream offset of its first byte
        uint64_t capacity;
    };

    void _reset();
    uint64_t _bytesLeft() const { return _position < _size ? _size - _position : 0; }
    uint64_t _allocated() const {
        return _blocks.empty() ? 0 : _blocks.back().start + _blocks.back().capacity;
    }
    void _appendBlock(uint64_t capacity);
    /// Calls `visit(bytes, streamOffset, count)` for each block's share of an allocated range.
    template <class Visitor>
    void _forEachPart(uint64_t from, uint64_t to, Visitor visit) const;

    Mode _mode = Mode::Closed;
    uint64_t _size = 0;
    uint64_t _position = 0;
    uint8_t const* _data = nullptr;
    std::vector<Block> _blocks;
    uint64_t _blockSize = 0;
};

/// Reads memory that stays the caller's. A size of 0 takes `data` for a text, its terminator included.
class FILE_STREAM_MEM_CONST : public FILE_STREAM_MEM {
public:
    FILE_STREAM_MEM_CONST(void const* data, uint64_t size);
};

/// The same over an array from `new[]`, which the stream owns.
class FILE_STREAM_MEM_DELETE final : public FILE_STREAM_MEM_CONST {
public:
    FILE_STREAM_MEM_DELETE(char* data, uint64_t size) : FILE_STREAM_MEM_CONST(data, size), _owned(data) {}

private:
    std::unique_ptr<char[]> _owned;
};

/// A stream that writes from the start.
class FILE_STREAM_MEM_WRITE final : public FILE_STREAM_MEM {
public:
    explicit FILE_STREAM_MEM_WRITE(uint64_t blockSize) : _ready(InitWrite(blockSize)) {}

    /// False for a block size of 0.
    bool IsReady() const { return _ready; }

private:
    bool _ready;
};

/// A new stream over exactly `size` bytes that stay the caller's; null when memory runs out.
FILE_STREAM_MEM* openMemoryStream(void const* data, uint64_t size);

} // namespace fs
