#pragma once

#include "lua/bind/Push.h"
#include "luax/Object.h"
#include "luax/StackGuard.h"

namespace luax {

/// What a bound function would give for `value`: for a pointer, a new borrowed handle, or the empty object
/// for null.
template <class T>
Object fromNative(T&& value) {
    if (!lua::system::state()) {
        return {};
    }
    StackGuard const guard;
    lua::bind::push(guard.state(), std::forward<T>(value));
    return Object(guard.state(), -1);
}

/// The object of a live handle of `T` or of a class derived from it; otherwise null. A wide string is an
/// `unsigned short`, and its text lasts as long as `value` does.
template <class T>
T* toNative(Object const& value) {
    if (!value) {
        return nullptr;
    }
    StackGuard const guard;
    value.pushTo(guard.state());
    return lua::bind::toObject<T>(guard.state(), -1);
}

} // namespace luax
