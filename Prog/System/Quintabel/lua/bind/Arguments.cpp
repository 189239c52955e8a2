#include "lua/bind/Arguments.h"

#include "cstl/Saturate.h"

#include <cstdio>

namespace lua::bind {

int32_t Arguments::integer(int position) const {
    return cstl::saturate<int32_t>(number(position));
}

uint32_t Arguments::unsignedInteger(int position) const {
    return cstl::saturate<uint32_t>(number(position));
}

char const* Arguments::text(int position, NumberText& scratch, size_t* length) {
    int const index = indexOf(position);
    switch (lua_type(_state, index)) {
    case LUA_TSTRING:
        return lua_tolstring(_state, index, length);
    case LUA_TNUMBER: {
        // Lua's own conversion may run a finaliser, which could destroy an object that was read already.
        int const written = std::snprintf(scratch.characters, sizeof scratch.characters, LUA_NUMBER_FMT,
                                          static_cast<double>(lua_tonumber(_state, index)));
        if (length) {
            *length = static_cast<size_t>(written);
        }
        return scratch.characters;
    }
    default:
        _isRefused |= !_nilAllowed;
        return nullptr;
    }
}

void* Arguments::object(int position, ClassInfo const& type, bool mayBeNil) {
    if (position != self && (_isColonOperand(position) || lua_isnoneornil(_state, indexOf(position)))) {
        _isRefused |= !mayBeNil;
        return nullptr;
    }
    void* const object = toObject(_state, indexOf(position), type);
    _isRefused |= !object;
    return object;
}

bool Arguments::_isColonOperand(int position) const {
    if (indexOf(position) != 1) {
        return false;
    }
    if (_isMethod) {
        return true;
    }
    if (!lua_istable(_state, 1) || !lua_getmetatable(_state, 1)) {
        return false;
    }
    bool const isClassTable = lua_rawequal(_state, 1, -1);
    lua_pop(_state, 1);
    return isClassTable;
}

} // namespace lua::bind
