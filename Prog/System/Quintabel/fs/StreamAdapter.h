#pragma once

#include "cstl/ByteReader.h"
#include "fs/FileStreamMem.h"

#include <string>

namespace fs {

/// A stream that owns another and adds a format to it.
class StreamAdapter : public FILE_STREAM {
public:
    /// Answers what closing the inner stream answered.
    bool Close() override {
        bool const closed = _inner.release()->Close();
        delete this;
        return closed;
    }

    uint64_t Tell() override { return _inner->Tell(); }
    uint64_t Seek(int64_t offset, int origin) override { return _inner->Seek(offset, origin); }
    bool IsEOF() override { return _inner->IsEOF(); }
    uint64_t GetFileSize() override { return _inner->GetFileSize(); }

protected:
    explicit StreamAdapter(FILE_STREAM* inner) : _inner(inner) {}

    FILE_STREAM& inner() const { return *_inner; }
    /// The bytes between the position and the next multiple of `alignment`.
    int paddingTo(int alignment) { return static_cast<int>(cstl::paddingFor(Tell(), alignment)); }

private:
    Closing<FILE_STREAM> _inner;
};

class ReadingAdapter : public StreamAdapter {
public:
    bool Flush() override { return true; }
    uint64_t Read(void* buffer, uint64_t size) override { return inner().Read(buffer, size); }
    uint64_t ReadString(char* buffer, unsigned size, int terminator) override {
        return inner().ReadString(buffer, size, terminator);
    }
    uint64_t Write(void const*, uint64_t) override { return 0; }

protected:
    using StreamAdapter::StreamAdapter;
};

class WritingAdapter : public StreamAdapter {
public:
    bool Flush() override { return inner().Flush(); }
    uint64_t Read(void*, uint64_t) override { return 0; }
    uint64_t ReadString(char*, unsigned, int) override { return 0; }
    uint64_t Write(void const* buffer, uint64_t size) override { return inner().Write(buffer, size); }
    uint64_t WriteRaw(void const* buffer, uint64_t size) override { return inner().WriteRaw(buffer, size); }

    /// Writes the text and its terminator; nothing for null.
    uint64_t WriteString(char const* text) {
        return text ? Write(text, std::char_traits<char>::length(text) + 1) : 0;
    }

protected:
    using StreamAdapter::StreamAdapter;
};

} // namespace fs
