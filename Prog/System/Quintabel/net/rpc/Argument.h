#pragma once

#include "cstl/RefPtr.h"
#include "net/rpc/StreamBoth.h"

namespace net::rpc {

/// How a parameter of type T travels in a call. Specialise it to add a type:
///
///     isLocal    whether the bytes mean something only inside this process
///     size       at least the number of bytes that `write` needs
///     write      appends the value
///     read       gives the value, or anything harmless once the stream has failed
///     retain     optional: takes what the written call must own, which `read` takes over
template <class T>
struct Argument;

/// Numbers and enumerators are big-endian.
template <cstl::Scalar T>
struct Argument<T> {
    static constexpr bool isLocal = false;
    static size_t size(T) { return sizeof(T); }
    static void write(StreamBoth& stream, T value) { stream.write(value); }
    static T read(StreamBoth& stream) { return stream.read<T>(); }
};

template <>
struct Argument<bool> {
    static constexpr bool isLocal = false;
    static size_t size(bool) { return 1; }
    static void write(StreamBoth& stream, bool value) { stream.write<uint8_t>(value); }
    static bool read(StreamBoth& stream) { return stream.read<uint8_t>() != 0; }
};

/// The text is copied. The method gets a pointer that lasts while it runs, and must expect null.
template <>
struct Argument<char const*> {
    static constexpr bool isLocal = false;
    static size_t size(char const* text) { return text ? std::strlen(text) + 2 : 1; }
    static void write(StreamBoth& stream, char const* text) { stream.writeString(text); }

    static char const* read(StreamBoth& stream) {
        char const* text;
        stream.readString(text);
        return text;
    }
};

/// What the poster wrote into a stream of its own, behind a varint length. The method gets a reader of it.
template <>
struct Argument<StreamBoth> {
    static constexpr bool isLocal = false;
    static size_t size(StreamBoth const& value) { return cstl::maxVarint32Size + value.written().size(); }

    static void write(StreamBoth& stream, StreamBoth const& value) {
        stream.writeVarUInt64(value.written().size());
        stream.writeBytes(value.written());
    }

    static StreamBoth read(StreamBoth& stream) {
        return StreamBoth::reader(stream.readBytes(stream.readVarUInt32()));
    }
};

/// Plain structs, RawPointer among them, travel as they lie in memory.
template <class T>
requires std::is_class_v<T> && std::is_trivially_copyable_v<T>
struct Argument<T> {
    static constexpr bool isLocal = true;
    static size_t size(T const&) { return sizeof(T); }
    static void write(StreamBoth& stream, T const& value) {
        stream.writeBytes(cstl::asBytes(&value, sizeof(T)));
    }

    static T read(StreamBoth& stream) {
        T value{};
        if (cstl::Bytes const bytes = stream.readBytes(sizeof(T)); !bytes.empty()) {
            std::memcpy(static_cast<void*>(&value), bytes.data(), sizeof(T));
        }
        return value;
    }
};

/// A reference travels with the call, so the object lives until the call has run or is dropped.
template <class T>
struct Argument<cstl::RefPtr<T>> {
    static constexpr bool isLocal = true;
    static size_t size(cstl::RefPtr<T> const&) { return sizeof(uintptr_t); }

    static void write(StreamBoth& stream, cstl::RefPtr<T> const& object) {
        stream.write(reinterpret_cast<uintptr_t>(object.get()));
    }

    static void retain(cstl::RefPtr<T> const& object) {
        if (object) {
            object->addRef();
        }
    }

    static cstl::RefPtr<T> read(StreamBoth& stream) {
        return cstl::RefPtr<T>::adopt(reinterpret_cast<T*>(stream.read<uintptr_t>()));
    }
};

} // namespace net::rpc
