#pragma once

#include "lua/bind/Arguments.h"

#include <concepts>
#include <string_view>
#include <type_traits>

namespace lua::bind {

/// A parameter type that reads itself: `static T readFrom(Arguments&, int position)`.
template <class T>
concept SelfReading = requires(Arguments& arguments) {
    { T::readFrom(arguments, 0) } -> std::same_as<T>;
};

template <class T>
concept Number = std::is_arithmetic_v<T> || std::is_enum_v<T>;

template <class T>
concept WideUnit = std::is_same_v<T const, char16_t const> || std::is_same_v<T const, unsigned short const>;

/// Narrow integers keep the low bits of a signed 32-bit conversion, and wide ones its sign.
template <Number T>
T readNumber(Arguments const& arguments, int position) {
    if constexpr (std::same_as<T, bool>) {
        return arguments.boolean(position);
    } else if constexpr (std::floating_point<T>) {
        return arguments.number(position);
    } else if constexpr (std::unsigned_integral<T> && sizeof(T) == sizeof(uint32_t)) {
        return arguments.unsignedInteger(position);
    } else {
        return static_cast<T>(arguments.integer(position));
    }
}

/// Reads one native parameter of type `P` from a call, and holds it while the function runs.
///
/// This general form is a bound class, by reference or by value.
template <class P>
class Parameter {
    using Object = std::remove_reference_t<P>;

public:
    Parameter(Arguments& arguments, int position)
        : _object(arguments.object(position, classOf<Object>(), false)) {}

    Object& get() const { return *static_cast<Object*>(_object); }

private:
    void* _object;
};

template <class P>
requires SelfReading<std::remove_cvref_t<P>>
class Parameter<P> {
public:
    Parameter(Arguments& arguments, int position) : _value(Value::readFrom(arguments, position)) {}
    P get() { return static_cast<P&&>(_value); }

private:
    using Value = std::remove_cvref_t<P>;
    Value _value;
};

/// A number, boolean or enumeration. Taken by non-const reference it is also a further result.
template <class P>
requires Number<std::remove_cvref_t<P>>
class Parameter<P> {
public:
    Parameter(Arguments& arguments, int position) : _value(readNumber<Value>(arguments, position)) {}
    P get() { return _value; }

    auto output() const requires(!std::is_convertible_v<std::remove_cvref_t<P>, P>) { return _value; }

private:
    using Value = std::remove_cvref_t<P>;
    Value _value;
};

/// A bound class or a wide string.
template <class T>
class Parameter<T*> {
public:
    Parameter(Arguments& arguments, int position)
        : _object(arguments.object(position, classOf<Class>(), arguments.nilAllowed())) {}

    T* get() const { return static_cast<T*>(_object); }

private:
    static_assert(WideUnit<T> || !Number<T>, "take an out-parameter by reference");
    using Class = std::conditional_t<WideUnit<T>, unsigned short, T>;

    void* _object;
};

template <>
class Parameter<char const*> {
public:
    Parameter(Arguments& arguments, int position) : _text(arguments.text(position, _scratch)) {}
    Parameter(Parameter const&) = delete;
    char const* get() const { return _text; }

private:
    Arguments::NumberText _scratch;
    char const* _text;
};

/// A text with its zero bytes.
template <>
class Parameter<std::string_view> {
public:
    Parameter(Arguments& arguments, int position) : _text(arguments.text(position, _scratch, &_length)) {}
    Parameter(Parameter const&) = delete;
    std::string_view get() const { return {_text, _length}; }

private:
    Arguments::NumberText _scratch;
    size_t _length = 0;
    char const* _text;
};

/// The calling thread. It stands last in the signature and consumes no argument.
template <>
class Parameter<lua_State*> {
public:
    Parameter(Arguments& arguments, int) : _state(arguments.state()) {}
    lua_State* get() const { return _state; }

private:
    lua_State* _state;
};

/// A parameter that takes any Lua value, and leaves it on the stack.
struct AnyValue {
    static AnyValue readFrom(Arguments& arguments, int position) {
        return {arguments.state(), arguments.indexOf(position)};
    }

    bool isAbsent() const { return lua_isnone(state, index); }

    /// Pushes the value; nil for an absent one.
    int pushTo(lua_State*) const {
        isAbsent() ? lua_pushnil(state) : lua_pushvalue(state, index);
        return 1;
    }

    lua_State* state;
    int index;
};

/// A parameter that takes a live handle of `T`, for functions that need the handle as well as its object.
template <class T>
struct HandleOf {
    static HandleOf readFrom(Arguments& arguments, int position) {
        return {static_cast<T*>(arguments.object(position, classOf<T>(), false)), arguments.state(),
                arguments.indexOf(position)};
    }

    T* operator->() const { return object; }
    T& operator*() const { return *object; }

    /// Frees the object unless native code owns it, and tells whether it did.
    bool destroy() const { return destroyObject(state, index); }

    T* object;
    lua_State* state;
    int index;
};

} // namespace lua::bind
