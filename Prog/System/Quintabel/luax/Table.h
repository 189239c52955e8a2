#pragma once

#include "luax/Object.h"

#include <span>

namespace luax {

/// A Lua value that is meant to be a table. If it is anything else, it reads as an empty one and ignores
/// writes. Reads follow `__index`, so an instance's inherited methods are found.
class Table : public Object {
public:
    Table() = default;
    /// Unchecked, unlike `Object::toTable`.
    explicit Table(Object value) : Object(std::move(value)) {}

    /// Also notes `name` for the next report of a type mismatch.
    Object get(char const* name) const;
    Object get(int index) const;
    void set(char const* name, Object const& value) const;

    /// Calls `t:name(arguments...)` in protected mode and gives the first result. An error or a missing
    /// method is logged and gives the empty object. The call may destroy or reassign this object.
    Object callMethodWith(char const* name, std::span<Object const> arguments) const;

    /// The same with anything that an `Object` can be made from.
    template <class... Args>
    Object callMethod(char const* name, Args const&... arguments) const {
        return callMethodWith(name, std::array<Object, sizeof...(Args)>{Object(arguments)...});
    }

    static Table readFrom(lua::bind::Arguments& arguments, int position) {
        return Table(Object::readFrom(arguments, position));
    }

private:
    template <class Key>
    Object _get(Key key) const;
};

} // namespace luax
