#pragma once

#include "luax/Object.h"

#include <span>

namespace luax {

/// A Lua value that is meant to be called.
class Function : public Object {
public:
    Function() = default;
    /// Unchecked, unlike `Object::toFunction`.
    explicit Function(Object value) : Object(std::move(value)) {}

    /// Calls in protected mode and gives the first result. An error, or a value that is no function, is
    /// logged and gives the empty object. The call may destroy or reassign this object.
    Object callWith(std::span<Object const> arguments) const;

    /// The same with anything that an `Object` can be made from: `listener.call(true, "name")`.
    template <class... Args>
    Object call(Args const&... arguments) const {
        return callWith(std::array<Object, sizeof...(Args)>{Object(arguments)...});
    }

    static Function readFrom(lua::bind::Arguments& arguments, int position) {
        return Function(Object::readFrom(arguments, position));
    }
};

namespace detail {

/// Calls the function that lies below the `pushed` top values with those and `arguments`. Returns Lua's
/// status, and leaves the result or the error on top.
int protectedCall(lua_State* state, int pushed, std::span<Object const> arguments);

} // namespace detail
} // namespace luax
