#pragma once

#include "lua/bind/Parameter.h"
#include "lua/system/System.h"
#include "mem/New.h"

#include <optional>
#include <string_view>
#include <utility>

namespace lua::bind {

/// What `create(pool)` makes in the Lua heap, once more if garbage was in the way. Null when the heap is
/// full.
template <class Create>
auto* makeInLuaHeap(Create create) {
    auto* const object = create(system::getAllocatorPool());
    return object || !system::releaseHeapReserve() ? object : create(system::getAllocatorPool());
}

/// Makes an object as the constructors of bound classes do.
template <class T, class... Args>
T* createInLuaHeap(Args&&... args) {
    return makeInLuaHeap(
        [&](mem::PoolPtr const& pool) { return mem::create<T>(pool, std::forward<Args>(args)...); });
}

template <class T>
void destroyInLuaHeap(T* object) {
    mem::destroy(system::getAllocatorPool(), object);
}

namespace detail {

template <class T>
void deleteObject(T* object) {
    delete object;
}

template <class T, auto Destroy>
void destroyAndReport(void* object) {
    // Before, so that scripts which the destructor calls find the object gone; and after, because it may
    // have handed them new handles.
    cstl::notifyDestroyed(object, sizeof(T));
    Destroy(static_cast<T*>(object));
    if constexpr (!std::is_trivially_destructible_v<T>) {
        cstl::notifyDestroyed(object, sizeof(T));
    }
}

template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;

} // namespace detail

/// A result whose object passes to Lua or to the script; see `toScript` and `toCollector`.
struct Adopted {
    int pushTo(lua_State* state) const {
        pushAdopted(state, object, *type, destroy, owned);
        return 1;
    }

    void* object;
    ClassInfo const* type;
    Handle::Destroy destroy;
    bool owned;
};

/// The result of a factory whose object the script must free. `Destroy(T*)` does that; by default `delete`.
template <auto Destroy = nullptr, class T>
Adopted toScript(T* object) {
    if constexpr (std::is_null_pointer_v<decltype(Destroy)>) {
        return toScript<&detail::deleteObject<T>>(object);
    } else {
        return {object, &classOf<T>(), &detail::destroyAndReport<T, Destroy>, false};
    }
}

/// The same for an object that the collector frees. Its class needs `constructor` or `destructible`.
template <auto Destroy = nullptr, class T>
Adopted toCollector(T* object) {
    Adopted result = toScript<Destroy>(object);
    result.owned = true;
    return result;
}

/// A wide string result that is not copied: the script sees later changes of the text. Only for static
/// buffers.
struct SharedWideText {
    int pushTo(lua_State* state) const {
        pushBorrowed(state, text, classOf<unsigned short>());
        return 1;
    }

    void const* text;
};

/// The result of a function that has pushed its results itself.
struct Pushed {
    int pushTo(lua_State*) const { return count; }

    int count;
};

/// 64-bit integers count as unsigned.
template <Number T>
void pushNumber(lua_State* state, T value) {
    if constexpr (std::same_as<T, bool>) {
        lua_pushboolean(state, value);
    } else if constexpr (std::is_enum_v<T>) {
        pushNumber(state, static_cast<std::underlying_type_t<T>>(value));
    } else if constexpr (std::integral<T> && sizeof(T) == sizeof(uint64_t)) {
        lua_pushnumber(state, static_cast<float>(static_cast<uint64_t>(value)));
    } else {
        lua_pushnumber(state, static_cast<float>(value));
    }
}

/// Null gives nil, except for a plain address.
template <class T>
void pushPointer(lua_State* state, T const* pointer) {
    if constexpr (std::is_void_v<T>) {
        lua_pushlightuserdata(state, const_cast<void*>(pointer));
    } else if constexpr (std::same_as<T, char>) {
        lua_pushstring(state, pointer);
    } else if constexpr (WideUnit<T>) {
        pointer ? pushWideText(state, reinterpret_cast<char16_t const*>(pointer)) : lua_pushnil(state);
    } else {
        pushBorrowed(state, pointer, classOf<T>());
    }
}

/// Pushes a native value, and returns the number of Lua values that it became. An object of a bound class is
/// borrowed when it comes as a pointer or an lvalue, and moved into an owned handle otherwise. A type with a
/// member `int pushTo(lua_State*) const` pushes itself.
template <class T>
int push(lua_State* state, T&& value) {
    using Value = std::decay_t<T>;
    if constexpr (Number<Value>) {
        pushNumber<Value>(state, value);
    } else if constexpr (std::is_null_pointer_v<Value>) {
        lua_pushnil(state);
    } else if constexpr (std::is_pointer_v<Value>) {
        pushPointer(state, value);
    } else if constexpr (requires { value.pushTo(state); }) {
        return value.pushTo(state);
    } else if constexpr (detail::isOptional<Value>) {
        return value ? push(state, *std::forward<T>(value)) : push(state, nullptr);
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
        std::string_view const text = value;
        lua_pushlstring(state, text.empty() ? "" : text.data(), text.size());
    } else if constexpr (std::is_convertible_v<T, std::u16string_view>) {
        pushWideText(state, value);
    } else if constexpr (std::is_lvalue_reference_v<T>) {
        pushBorrowed(state, &value, classOf<Value>());
    } else {
        toCollector<&destroyInLuaHeap<Value>>(createInLuaHeap<Value>(std::move(value))).pushTo(state);
    }
    return 1;
}

} // namespace lua::bind
