/*
 * Implements the byte block that scripts fill and pass by address. _data holds the current address
 * and _usableSize the number of bytes that may be used there; bytes() joins the two and is empty
 * once the address is gone. The other methods reach the contents through it.
 */
#include "game/luabind/StringBuffer.h"

#include <algorithm>
#include <cstring>

// Size 4 gives 4 usable bytes, size 0 an address with none, and size -5 no array at all. The other
// members are set from _array, so it must stay declared before them.
StringBuffer::StringBuffer(int size)
    : _array(mem::defaultPool(), size < 0 ? 0 : std::max(size, 1), std::byte{0}),
      _usableSize(_array.empty() ? 0 : static_cast<size_t>(size)),
      _knownBlock({_array.data(), _usableSize}),
      _data(_array.data()),
      _size(size) {}

void StringBuffer::setData(lua::bind::Memory memory) {
    _data.watch(memory.data);
    // _size keeps the constructor's value, so the usable part never grows beyond it, however large
    // the new block is.
    _usableSize = memory.writable(_size).size();
}

std::span<std::byte> StringBuffer::bytes() const {
    return {static_cast<std::byte*>(data()), data() ? _usableSize : 0};
}

void StringBuffer::initPtr(lua::bind::Memory source) {
    if (std::span<std::byte const> const bytes = source.readable(_size); !bytes.empty()) {
        _fill(bytes);
    }
}

// Unlike an unreadable source in initPtr, an empty text does clear the buffer.
void StringBuffer::initStr(std::string_view text) {
    _fill(std::as_bytes(std::span(text)));
}

std::optional<std::string_view> StringBuffer::asString() const {
    if (!data()) {
        return std::nullopt;
    }
    std::string_view const text(static_cast<char const*>(data()), bytes().size());
    return text.substr(0, text.find('\0'));
}

std::optional<void*> StringBuffer::offsetPtr(int offset) const {
    // An offset equal to the size is accepted and gives the address just past the last byte.
    if (offset < 0 || static_cast<size_t>(offset) > bytes().size()) {
        return std::nullopt;
    }
    return bytes().data() + offset;
}

void StringBuffer::swapByDWord() {
    // A tail of under four bytes stays as it is: of 10 bytes, 0 to 3 and 4 to 7 are reversed, 8
    // and 9 are not.
    for (std::span<std::byte> rest = bytes(); rest.size() >= sizeof(uint32_t);
         rest = rest.subspan(sizeof(uint32_t))) {
        std::ranges::reverse(rest.first(sizeof(uint32_t)));
    }
}

void StringBuffer::_fill(std::span<std::byte const> source) {
    std::span<std::byte> const target = bytes();
    size_t const count = std::min(source.size(), target.size());
    // With nothing to copy an address may be null, which memmove does not take.
    if (count > 0) {
        // The source may lie in this very buffer.
        std::memmove(target.data(), source.data(), count);
    }
    std::ranges::fill(target.subspan(count), std::byte{0});
}
