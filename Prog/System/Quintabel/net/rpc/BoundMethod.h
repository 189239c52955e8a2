#pragma once

#include "net/rpc/Argument.h"
#include "net/rpc/Buffer.h"
#include "net/rpc/Group.h"

#include <tuple>

namespace net::rpc {

template <class Owner, auto Function, class Signature = decltype(Function)>
class BoundMethod;

/// The Method of one member function. Calling it posts a call through the owner's group, from any thread.
template <class Owner, auto Function, class Class, class... Parameters>
class BoundMethod<Owner, Function, void (Class::*)(Parameters...)> final : public Method {
    template <class T>
    using Value = std::remove_cvref_t<T>;

public:
    BoundMethod(Owner& owner, char const* name) : Method(owner, name, _thunkTable()) {}

    /// Does nothing while the owner is detached. A call that exceeds the call buffer is logged and dropped.
    void operator()(Value<Parameters> const&... arguments) {
        size_t const size = (Group::maxHeaderSize + ... + Argument<Value<Parameters>>::size(arguments));
        if (size <= stackCallSize) {
            StackBuffer<stackCallSize> buffer;
            callIn(buffer, arguments...);
        } else {
            callIn(ManagerBuffer::buffer, arguments...);
        }
    }

    /// The same, composed in a buffer of the caller's choice.
    template <std::derived_from<Buffer> BufferType>
    void callIn(BufferType& buffer, Value<Parameters> const&... arguments) {
        Group* const group = owner().group();
        if (!group) {
            return;
        }
        std::span<std::byte> const memory = buffer.acquire();
        StreamBoth stream = StreamBoth::writer(memory);
        group->beginCall(*this, stream);
        (Argument<Value<Parameters>>::write(stream, arguments), ...);
        if (_isDeliverable(*group, stream)) {
            (_retain(arguments), ...);
            group->endCall(*this, stream);
        }
        buffer.release(memory);
    }

private:
    static constexpr size_t stackCallSize = 1024;

    template <class T>
    static void _retain(T const& argument) {
        if constexpr (requires { Argument<T>::retain(argument); }) {
            Argument<T>::retain(argument);
        }
    }

    static std::tuple<Value<Parameters>...> _read([[maybe_unused]] StreamBoth& stream) {
        // Braces are what makes the reads happen from left to right.
        return std::tuple<Value<Parameters>...>{Argument<Value<Parameters>>::read(stream)...};
    }

    static bool _invoke(AddressableBase& object, StreamBoth& stream) {
        auto values = _read(stream);
        if (!stream.ok()) {
            return false;
        }
        std::apply([&](auto&... arguments) { (static_cast<Owner&>(object).*Function)(arguments...); },
                   values);
        return true;
    }

    static void _discard(StreamBoth& stream) { _read(stream); }

    static Thunks const& _thunkTable() {
        static constexpr Thunks thunks{&_invoke, &_discard, (Argument<Value<Parameters>>::isLocal || ...)};
        return thunks;
    }
};

} // namespace net::rpc
