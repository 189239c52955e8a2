#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>

namespace cstl {

using Bytes = std::span<std::byte const>;

inline Bytes asBytes(void const* data, size_t size) {
    return {static_cast<std::byte const*>(data), size};
}

inline Bytes asBytes(std::string_view text) {
    return asBytes(text.data(), text.size());
}

inline std::string_view asText(Bytes bytes) {
    return {reinterpret_cast<char const*>(bytes.data()), bytes.size()};
}

/// The bytes between `position` and the next multiple of `alignment`.
constexpr size_t paddingFor(uint64_t position, size_t alignment) {
    return static_cast<size_t>((alignment - position % alignment) % alignment);
}

/// A number or enumerator that has a byte order. `bool` is left out, because not every byte is a valid one.
template <class T>
concept Scalar = (std::is_arithmetic_v<T> || std::is_enum_v<T>)&&!std::is_same_v<T, bool>;

template <Scalar T>
constexpr T byteSwapped(T value) {
    auto bytes = std::bit_cast<std::array<std::byte, sizeof(T)>>(value);
    std::ranges::reverse(bytes);
    return std::bit_cast<T>(bytes);
}

/// Reads untrusted bytes, at any alignment, without ever leaving them.
///
/// Failure is sticky: a read that does not fit moves nothing and gives zero or an empty view, and so does
/// every read after it. Read a whole record, then ask `ok()` once. The reader does not own the bytes.
class ByteReader {
public:
    explicit ByteReader(Bytes bytes, std::endian order = std::endian::little)
        : _bytes(bytes), _order(order) {}

    ByteReader(void const* data, size_t size, std::endian order = std::endian::little)
        : ByteReader(asBytes(data, size), order) {}

    bool ok() const { return _isOk; }
    size_t size() const { return _bytes.size(); }
    size_t position() const { return _position; }
    size_t remaining() const { return _isOk ? _bytes.size() - _position : 0; }
    bool atEnd() const { return remaining() == 0; }

    /// What has not been read yet. Nothing is consumed.
    Bytes rest() const { return _bytes.subspan(_position, remaining()); }

    /// Lets the caller's own checks share the sticky flag.
    void fail() { _isOk = false; }
    void setByteOrder(std::endian order) { _order = order; }

    template <Scalar T>
    T read() {
        T value{};
        readInto(&value, sizeof(T));
        return _order == std::endian::native ? value : byteSwapped(value);
    }

    /// A view of the next bytes. Counts are 64 bits wide, so that sums and products of stored counts cannot
    /// wrap.
    Bytes readBytes(uint64_t count) {
        if (!_isOk || count > remaining()) {
            fail();
            return {};
        }
        Bytes const bytes = _bytes.subspan(_position, static_cast<size_t>(count));
        _position += bytes.size();
        return bytes;
    }

    /// Copies raw bytes. A failure leaves the destination untouched.
    bool readInto(void* destination, size_t count) {
        Bytes const bytes = readBytes(count);
        if (!bytes.empty()) {
            std::memcpy(destination, bytes.data(), count);
        }
        return _isOk;
    }

    std::string_view readText(uint64_t length) { return asText(readBytes(length)); }

    /// Text up to a terminator, which must be there and is consumed; so the view's `data()` is a C string.
    std::string_view readCString();

    /// A base-128 number, low group first. Fails when it is cut short or does not fit the result.
    uint64_t readVarint64();
    uint32_t readVarint32();

    /// A reader of the next bytes alone, in the same byte order. It starts out failed when they are not
    /// there.
    ByteReader readBlock(uint64_t count);

    /// A second reader of the same bytes that stands at `position`; a failed one when that lies outside them.
    ByteReader at(uint64_t position) const;

    bool skip(uint64_t count);
    bool seek(uint64_t position);

    /// Skips to the next multiple of `alignment`, counted from the start of the bytes.
    bool align(size_t alignment);

    /// Like `align`, for formats whose last record may do without its padding: it stops at the end.
    void skipPadding(size_t alignment);

private:
    Bytes _bytes;
    size_t _position = 0;
    std::endian _order;
    bool _isOk = true;
};

} // namespace cstl
