#pragma once

#include "cstl/WeakHandle.h"
#include "lua/bind/Memory.h"
#include "mem/PoolArray.h"

#include <optional>
#include <span>
#include <string_view>

/// A block of bytes for scripts to read files into and to pass by address. It starts out zeroed.
///
/// A script may point `data` elsewhere; the buffer still frees only its own array. UI thread only.
class StringBuffer {
public:
    /// A negative size, or one that cannot be allocated, gives a buffer without data.
    explicit StringBuffer(int size);
    StringBuffer(StringBuffer const&) = delete;
    StringBuffer& operator=(StringBuffer const&) = delete;

    /// Null when there is none, or when it lay in a known block that has been destroyed.
    void* data() const { return _data.get(); }
    void setData(lua::bind::Memory memory);

    /// The part of `size` bytes at `data` that lies in a known block.
    std::span<std::byte> bytes() const;

    /// These fill the buffer from the source's start, and with zeros where the source is too short. An
    /// address without room changes nothing.
    void initPtr(lua::bind::Memory source);
    void initStr(std::string_view text);

    /// The bytes before the first zero byte; nothing without data.
    std::optional<std::string_view> asString() const;

    /// Nothing for an offset outside the buffer.
    std::optional<void*> offsetPtr(int offset) const;

    /// Reverses the bytes of every whole 32-bit word.
    void swapByDWord();

private:
    void _fill(std::span<std::byte const> source);

    /// At least one byte, so that an empty buffer has an address too.
    mem::PoolArray<std::byte> _array;
    size_t _usableSize;
    lua::bind::KnownBlock _knownBlock;
    cstl::WeakHandle _data;
    int _size;
};
