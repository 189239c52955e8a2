#pragma once

#include "cstl/WeakHandle.h"
#include "lua/bind/ClassInfo.h"

#include <cstdint>
#include <string_view>

/// The userdata through which scripts hold a native object. Its metatable is the class table of `type`.
///
/// | `destroy` | `owned` | the object belongs to | and is freed by                               |
/// |-----------|---------|-----------------------|-----------------------------------------------|
/// | null      | either  | native code           | its owner, which calls cstl::notifyDestroyed  |
/// | set       | true    | Lua                   | the collector                                 |
/// | set       | false   | the script            | `delete`, or at the latest the state's close  |
///
/// One handle of an object has `destroy`. Another handle of a script's object takes it over when it needs it.
struct mwrapper_instance {
    /// Frees the object and reports its destruction.
    using Destroy = void (*)(void* object);

    static constexpr uint32_t validTag = 0x4C444E48;

    /// Null once the handle is dead.
    void* object() const { return link.get(); }

    uint32_t tag = validTag;
    bool owned = false;
    lua::bind::ClassInfo const* type = nullptr;
    Destroy destroy = nullptr;
    cstl::WeakHandle link;
};

namespace lua::bind {

using Handle = mwrapper_instance;

/// The handle at `index`, dead or alive; null for any other value.
inline Handle* toHandle(lua_State* state, int index) {
    auto* const handle = static_cast<Handle*>(lua_touserdata(state, index));
    // A light userdata has no length, and scripts cannot make a full one that is as long as a handle.
    bool const isHandle =
        handle && lua_objlen(state, index) >= sizeof(Handle) && handle->tag == Handle::validTag;
    return isHandle ? handle : nullptr;
}

/// The object of the live handle at `index` as a `type`; null for anything else.
inline void* toObject(lua_State* state, int index, ClassInfo const& type) {
    Handle const* const handle = toHandle(state, index);
    void* const object = handle ? handle->object() : nullptr;
    return object ? handle->type->convert(object, type) : nullptr;
}

template <class T>
T* toObject(lua_State* state, int index) {
    return static_cast<T*>(toObject(state, index, classOf<T>()));
}

/// Pushes a new handle of an object that native code owns, or nil for null. The handle dies when `owner`, by
/// default the object itself, is reported destroyed.
void pushBorrowed(lua_State* state, void const* object, ClassInfo const& type, void const* owner = nullptr);

/// Pushes a new handle of an object that is now Lua's (`owned`) or the script's, or nil for null.
void pushAdopted(lua_State* state, void* object, ClassInfo const& type, Handle::Destroy destroy, bool owned);

/// The two halves of `pushAdopted`, for making the object in between: should Lua have no memory for the
/// handle, there is then no object that nobody frees. The first runs no finaliser, since one could destroy an
/// object that no handle watches yet. The second fills the handle on top, or puts nil in its place for null.
Handle& pushEmptyHandle(lua_State* state, ClassInfo const& type, size_t extraBytes = 0);
void adopt(lua_State* state, void* object, Handle::Destroy destroy, bool owned);

/// Pushes a wide string that carries its own terminated copy of `text`.
void pushWideText(lua_State* state, std::u16string_view text);

/// Frees the object of the handle at `index` if it is Lua's or the script's, and tells whether it did.
bool destroyObject(lua_State* state, int index);

/// Moves the object of the handle at `index` between Lua and the script.
void setOwned(lua_State* state, int index, bool owned);

/// Keeps the handle at `owner`, and whatever keeps that one alive, from being collected before the one at
/// `part`. Both are absolute indexes.
void keepAlive(lua_State* state, int owner, int part);

namespace detail {

/// Frees the objects that scripts made and never deleted. For the moment between the last finaliser and the
/// end of the state.
void destroyScriptObjects(lua_State* state);

/// Takes a userdata that Lua is about to free out of the table of weak handles.
void onUserdataFreed(void* block, size_t size);

} // namespace detail
} // namespace lua::bind
