#pragma once

#include "cstl/ByteWriter.h"
#include "net/LenientVarint.h"

namespace net::rpc {

/// The cursor over the bytes of one call: either a writer or a reader.
///
/// Numbers are big-endian. Nothing passes the end: a write or read that does not fit fails the stream for
/// good, so do all of them and then ask `ok()` once. The stream does not own the bytes.
class StreamBoth {
public:
    static StreamBoth writer(std::span<std::byte> memory) { return {memory, {}}; }
    static StreamBoth reader(cstl::Bytes bytes) { return {{}, bytes}; }

    bool ok() const { return _writer.ok() && _reader.ok(); }

    template <cstl::Scalar T>
    void write(T value) {
        _writer.write(value);
    }
    void writeBytes(cstl::Bytes bytes) { _writer.writeBytes(bytes); }
    void writeVarUInt64(uint64_t value) { _writer.writeVarint(value); }

    /// A presence byte and then, unless `text` is null, its characters and terminator.
    void writeString(char const* text) {
        write<uint8_t>(text != nullptr);
        if (text) {
            _writer.writeBytes(text, std::strlen(text) + 1);
        }
    }

    cstl::Bytes written() const { return _writer.written(); }

    template <cstl::Scalar T>
    T read() {
        return _reader.read<T>();
    }
    cstl::Bytes readBytes(size_t count) { return _reader.readBytes(count); }
    uint32_t readVarUInt32() { return readLenientVarint(_reader); }

    /// `text` points into the stream's bytes. It is null for a null string and after a failure.
    void readString(char const*& text) {
        bool const isPresent = read<uint8_t>() != 0;
        text = isPresent ? _reader.readCString().data() : nullptr;
        if (!_reader.ok()) {
            text = nullptr;
        }
    }

    cstl::Bytes unread() const { return _reader.rest(); }

private:
    StreamBoth(std::span<std::byte> memory, cstl::Bytes bytes)
        : _writer(memory, std::endian::big), _reader(bytes, std::endian::big) {}

    cstl::ByteWriter _writer;
    cstl::ByteReader _reader;
};

} // namespace net::rpc
