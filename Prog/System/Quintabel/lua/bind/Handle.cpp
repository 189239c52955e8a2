#include "lua/bind/Handle.h"

#include "lua/bind/Memory.h"
#include "lua/system/System.h"

#include <algorithm>
#include <new>

namespace lua::bind {
namespace {

/// The objects that no finaliser will free: a registry table from their addresses to the handles that can.
/// Holding those keeps the objects reachable for the state's close, which must free them before the heap that
/// they lie in goes.
class ScriptObjects {
public:
    void add(lua_State* state, int handle) {
        if (_count >= _pruneAt) {
            _prune(state);
        }
        _store(state, toHandle(state, handle)->object(), handle);
        ++_count;
    }

    void remove(lua_State* state, void* object) {
        lua_pushnil(state);
        _store(state, object, lua_gettop(state));
        lua_pop(state, 1);
    }

    /// Lets a live handle, the one at `index`, free its object in place of the listed one, if there is one.
    void handOver(lua_State* state, Handle& heir, int index) {
        if (_count == 0) {
            return;
        }
        pushPrivateTable(state, this);
        lua_pushlightuserdata(state, heir.object());
        lua_rawget(state, -2);
        Handle* const listed = toHandle(state, -1);
        // A part at the object's very start has the same address.
        if (listed && toObject(state, -1, *heir.type) == heir.object()) {
            heir.destroy = std::exchange(listed->destroy, nullptr);
            _store(state, heir.object(), index);
        }
        lua_pop(state, 2);
    }

    void destroyAll(lua_State* state) {
        _isFinal = true;
        // Without members there may be no table, and no memory to make one.
        if (_count > 0) {
            pushPrivateTable(state, this);
            for (lua_pushnil(state); lua_next(state, -2); lua_pop(state, 1)) {
                destroyObject(state, lua_gettop(state));
            }
            lua_pop(state, 1);
        }
        *this = {};
    }

    /// While true, nothing would free another object.
    bool isFinal() const { return _isFinal; }

private:
    static constexpr size_t minimumPruneCount = 256;

    void _store(lua_State* state, void* object, int value) {
        pushPrivateTable(state, this);
        lua_pushlightuserdata(state, object);
        lua_pushvalue(state, value);
        lua_rawset(state, -3);
        lua_pop(state, 1);
    }

    /// Lets go of the handles whose objects native code has destroyed.
    void _prune(lua_State* state) {
        _count = 0;
        pushPrivateTable(state, this);
        for (lua_pushnil(state); lua_next(state, -2); lua_pop(state, 1)) {
            if (toHandle(state, -1)->object()) {
                ++_count;
            } else {
                remove(state, lua_touserdata(state, -2));
            }
        }
        lua_pop(state, 1);
        _pruneAt = std::max(2 * _count, minimumPruneCount);
    }

    size_t _count = 0; ///< at least the number of members
    size_t _pruneAt = minimumPruneCount;
    bool _isFinal = false;
};

constinit ScriptObjects scriptObjects;

/// Whether a live handle, the one at `index`, can free its object. Any handle of a script's object can.
bool canFree(lua_State* state, Handle& handle, int index) {
    if (!handle.destroy) {
        scriptObjects.handOver(state, handle, index);
    }
    return handle.destroy != nullptr;
}

/// The classes of some factories have none; the collector would drop their handles and leave the objects.
bool hasFinaliser(lua_State* state, int index) {
    bool const isThere = luaL_getmetafield(state, index, "__gc");
    lua_pop(state, isThere ? 1 : 0);
    return isThere;
}

/// Where a wide string, and no other handle, announces its own copy of the text, which follows.
KnownBlock* blockBehind(Handle& handle) {
    return reinterpret_cast<KnownBlock*>(&handle + 1);
}

/// Whether the environment of the userdata at `index` is one that `keepAlive` made. It is left on the stack.
bool pushAnchor(lua_State* state, int index, void* mark) {
    lua_getfenv(state, index);
    lua_rawgeti(state, -1, 2);
    bool const isAnchor = lua_touserdata(state, -1) == mark;
    lua_pop(state, 1);
    return isAnchor;
}

} // namespace

Handle& pushEmptyHandle(lua_State* state, ClassInfo const& type, size_t extraBytes) {
    auto* const handle = ::new (lua_rawnewuserdata(state, sizeof(Handle) + extraBytes)) Handle;
    handle->type = &type;
    if (type.classRef() != LUA_NOREF) {
        lua_rawgeti(state, LUA_REGISTRYINDEX, type.classRef());
        lua_setmetatable(state, -2);
    }
    return *handle;
}

void pushBorrowed(lua_State* state, void const* object, ClassInfo const& type, void const* owner) {
    if (!object) {
        lua_pushnil(state);
        return;
    }
    pushEmptyHandle(state, type).link.watch(const_cast<void*>(object), owner ? owner : object);
    lua_checkgc(state);
}

void adopt(lua_State* state, void* object, Handle::Destroy destroy, bool owned) {
    if (object && scriptObjects.isFinal()) {
        destroy(std::exchange(object, nullptr));
    }
    if (!object) {
        lua_pop(state, 1);
        lua_pushnil(state);
        lua_checkgc(state);
        return;
    }
    Handle& handle = *static_cast<Handle*>(lua_touserdata(state, -1));
    handle.link.watch(object);
    handle.destroy = destroy;
    // The collector's until it is listed, since listing it may run out of memory.
    handle.owned = true;
    // A closing state does not finalise what its finalisers make.
    if (!owned || system::isClosing()) {
        scriptObjects.add(state, lua_gettop(state));
    }
    handle.owned = owned;
    lua_checkgc(state);
}

void pushAdopted(lua_State* state, void* object, ClassInfo const& type, Handle::Destroy destroy, bool owned) {
    if (!object) {
        lua_pushnil(state);
        return;
    }
    pushEmptyHandle(state, type);
    adopt(state, object, destroy, owned);
}

void pushWideText(lua_State* state, std::u16string_view text) {
    size_t const size = (text.size() + 1) * sizeof(char16_t);
    // Behind the part that scripts can reach, and overwrite, lies a second terminator.
    size_t const extraBytes = sizeof(KnownBlock) + size + sizeof(char16_t);
    Handle& handle = pushEmptyHandle(state, classOf<unsigned short>(), extraBytes);
    KnownBlock* const block = blockBehind(handle);
    auto* const copy = reinterpret_cast<char16_t*>(block + 1);
    std::ranges::fill_n(std::ranges::copy(text, copy).out, 2, u'\0');
    ::new (block) KnownBlock({reinterpret_cast<std::byte*>(copy), size});
    handle.link.watch(copy);
    lua_checkgc(state);
}

bool destroyObject(lua_State* state, int index) {
    Handle* const handle = toHandle(state, index);
    void* const object = handle ? handle->object() : nullptr;
    if (!object || !canFree(state, *handle, index)) {
        return false;
    }
    // First, in case the destructor calls a script that uses this handle.
    handle->link.reset();
    if (!handle->owned) {
        scriptObjects.remove(state, object);
    }
    handle->destroy(object);
    return true;
}

void setOwned(lua_State* state, int index, bool owned) {
    Handle* const handle = toHandle(state, index);
    if (!handle || handle->owned == owned) {
        return;
    }
    handle->owned = owned;
    if (!handle->object() || !canFree(state, *handle, index) || scriptObjects.isFinal()) {
        return;
    }
    if (!owned) {
        scriptObjects.add(state, index);
    } else if (!system::isClosing() && hasFinaliser(state, index)) {
        scriptObjects.remove(state, handle->object());
    }
}

// An owner and all its parts share one environment table, which refers to the owner.
void keepAlive(lua_State* state, int owner, int part) {
    static char anchorMark;
    if (!toHandle(state, owner) || !toHandle(state, part)) {
        return;
    }
    if (!pushAnchor(state, owner, &anchorMark)) {
        lua_pop(state, 1);
        lua_createtable(state, 2, 0);
        lua_pushvalue(state, owner);
        lua_rawseti(state, -2, 1);
        lua_pushlightuserdata(state, &anchorMark);
        lua_rawseti(state, -2, 2);
        lua_pushvalue(state, -1);
        lua_setfenv(state, owner);
    }
    lua_setfenv(state, part);
}

void detail::destroyScriptObjects(lua_State* state) {
    scriptObjects.destroyAll(state);
}

void detail::onUserdataFreed(void* block, size_t size) {
    auto* const handle = static_cast<Handle*>(block);
    if (size < sizeof(Handle) || handle->tag != Handle::validTag) {
        return;
    }
    if (size > sizeof(Handle)) {
        std::destroy_at(blockBehind(*handle));
    }
    std::destroy_at(handle);
}

} // namespace lua::bind
