#pragma once

#include "cstl/ByteWriter.h"
#include "cstl/VectorFixArray.h"

namespace tq::transport {

/// No record, with its header, is larger.
inline constexpr uint32_t bufferSize = 65536;

/// Fields in the stream's encoding. Texts are not copied, so they must outlive it. It lies on the stack.
class Fields {
public:
    Fields() = default;
    Fields(Fields const&) = delete;
    Fields& operator=(Fields const&) = delete;

    /// Little-endian.
    template <class T>
    Fields& fixed(T value) {
        _numbers.write(value);
        return *this;
    }

    /// The stream has 32 bits for an address or a thread id: on a 64-bit target, the low ones.
    Fields& word(uintptr_t value) { return fixed(static_cast<uint32_t>(value)); }
    Fields& address(void const* value) { return word(reinterpret_cast<uintptr_t>(value)); }

    Fields& varint(uint64_t value) {
        _numbers.writeVarint(value);
        return *this;
    }

    /// Behind its length. Null is the empty text.
    Fields& string(char const* text) { return string(std::string_view(text ? text : "")); }
    Fields& string(std::string_view text) { return varint(text.size()).bytes(text); }

    Fields& bytes(std::string_view text) {
        _texts.push_back({_numbers.position(), text});
        _textsSize += text.size();
        return *this;
    }

    size_t size() const { return _numbers.position() + _textsSize; }

    /// Hands `sink` the bytes in order, in a few pieces.
    template <class Sink>
    void forEachPiece(Sink&& sink) const {
        size_t done = 0;
        for (Text const& text : _texts) {
            sink(_numbers.written().subspan(done, text.position - done));
            sink(cstl::asBytes(text.text));
            done = text.position;
        }
        sink(_numbers.written().subspan(done));
    }

private:
    struct Text {
        size_t position; ///< among the numbers
        std::string_view text;
    };

    std::byte _storage[64];
    cstl::ByteWriter _numbers{_storage};
    cstl::VectorFixArray<Text, 5> _texts;
    size_t _textsSize = 0;
};

enum class RecordKind : uint8_t {
    ScopeEnter = 1,
    ScopeLeave = 2,
    ThreadName = 3,
    ThreadEnd = 4,
    Allocation = 5,
    Reallocation = 6,
    Free = 8,
    SizedFree = 9,
    PoolEvent = 10,
    Module = 11,
    StopMark = 13,
    NamedScopeEnter = 17,
};

struct Record {
    RecordKind kind;
    uint32_t threadId;
    uint64_t time;
    Fields const& payload;
};

} // namespace tq::transport
