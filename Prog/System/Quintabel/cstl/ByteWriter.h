#pragma once

#include "cstl/ByteReader.h"

#include <vector>

namespace cstl {

/// Writes numbers and bytes, at any alignment, into a fixed buffer or onto the end of a vector.
///
/// Failure is sticky: a write that does not fit a fixed buffer stores nothing, and neither does any write
/// after it. Write a whole record, then ask `ok()` once. The writer does not own its destination.
class ByteWriter {
public:
    /// Fills `buffer` from its start and never allocates.
    explicit ByteWriter(std::span<std::byte> buffer, std::endian order = std::endian::little)
        : _buffer(buffer), _order(order) {}

    ByteWriter(void* buffer, size_t size, std::endian order = std::endian::little)
        : ByteWriter({static_cast<std::byte*>(buffer), size}, order) {}

    /// Appends to `vector`, which nothing else may resize meanwhile. Positions count from the vector's start.
    explicit ByteWriter(std::vector<std::byte>& vector, std::endian order = std::endian::little)
        : _buffer(vector), _vector(&vector), _position(vector.size()), _order(order) {}

    bool ok() const { return _isOk; }
    size_t position() const { return _position; }
    Bytes written() const { return _buffer.first(_position); }

    /// Name the stored type where the argument's is not obvious: `write<uint16_t>(count)`.
    template <Scalar T>
    ByteWriter& write(T value) {
        value = _ordered(value);
        return writeBytes(&value, sizeof(T));
    }

    /// Replaces a value written earlier, such as a length that was not known yet.
    template <Scalar T>
    ByteWriter& patch(size_t position, T value) {
        _isOk = _isOk && position <= _position && sizeof(T) <= _position - position;
        if (_isOk) {
            value = _ordered(value);
            std::memcpy(_buffer.data() + position, &value, sizeof(T));
        }
        return *this;
    }

    ByteWriter& writeBytes(void const* data, size_t count) {
        if (std::byte* const destination = _claim(count)) {
            std::memcpy(destination, data, count);
        }
        return *this;
    }

    ByteWriter& writeBytes(Bytes bytes) { return writeBytes(bytes.data(), bytes.size()); }
    ByteWriter& writeText(std::string_view text) { return writeBytes(asBytes(text)); }
    ByteWriter& writeCString(std::string_view text) { return writeText(text).writeZeros(1); }
    ByteWriter& writeVarint(uint64_t value);
    ByteWriter& writeZeros(size_t count);

    /// Pads with zeros to the next multiple of `alignment`.
    ByteWriter& align(size_t alignment) { return writeZeros(paddingFor(_position, alignment)); }

private:
    template <Scalar T>
    T _ordered(T value) const {
        return _order == std::endian::native ? value : byteSwapped(value);
    }

    /// Steps over the next bytes and returns them; null when there is nothing to store.
    std::byte* _claim(size_t count) {
        if (_vector && _isOk) {
            _grow(count);
        }
        _isOk = _isOk && count <= _buffer.size() - _position;
        if (!_isOk || count == 0) {
            return nullptr;
        }
        _position += count;
        return _buffer.data() + _position - count;
    }

    void _grow(size_t count);

    std::span<std::byte> _buffer;
    std::vector<std::byte>* _vector = nullptr;
    size_t _position = 0;
    std::endian _order;
    bool _isOk = true;
};

} // namespace cstl
