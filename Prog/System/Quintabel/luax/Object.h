#pragma once

#include "lua/RegistryRef.h"
#include "math/Vector.h"

#include <array>

namespace lua::bind {
class Arguments;
}

namespace luax {

class Function;
class Table;

/// One Lua value that native code holds. nil is held as the empty object, and every object becomes empty when
/// its state closes. "luax/Native.h" converts handles. UI thread only, unless it is empty.
///
/// A conversion to the wrong type gives 0, false, the empty text or an empty object, and with `logMismatch`
/// an error in the log.
class Object {
public:
    /// A string cut to 63 bytes, and terminated.
    using Text = std::array<char, 64>;

    Object() = default;
    explicit Object(bool value);
    explicit Object(int value) : Object(static_cast<float>(value)) {}
    explicit Object(unsigned value) : Object(static_cast<float>(value)) {}
    explicit Object(float value);
    /// Null gives the empty object.
    explicit Object(char const* text);
    /// Keeps other pointers from turning into booleans.
    explicit Object(void const*) = delete;
    /// The value at `index`, which stays on the stack.
    Object(lua_State* state, int index);

    bool isValid() const { return _value.isSet(); }
    explicit operator bool() const { return isValid(); }
    void reset() { _value.release(); }

    /// One of Lua's type codes; LUA_TNONE, which is -1, for the empty object.
    int type() const;

    bool toBool(bool logMismatch = false) const;
    float toFloat(bool logMismatch = false) const;
    Text toString(bool logMismatch = false) const;
    /// A table's elements 1 and 2.
    math::Vector2 toVector2(bool logMismatch = false) const;
    Table toTable(bool logMismatch = false) const;
    Function toFunction(bool logMismatch = false) const;
    /// The object of a live handle, of whatever class. `luax::toNative` checks the class.
    void* toUserObject(bool logMismatch = false) const;

    /// For the binding layer: an object is pushed as its value, and read from a handle of `luax.Object` or
    /// `luax.Table`. Where nil is allowed, that gives the empty object.
    int pushTo(lua_State* state) const;
    static Object readFrom(lua::bind::Arguments& arguments, int position);

private:
    bool _hasType(int required, bool logMismatch) const;

    lua::RegistryRef _value;
};

namespace detail {

/// Notes the name under which a value was fetched, for the report of a type mismatch.
void setLastName(char const* name);

} // namespace detail
} // namespace luax
