/*
 * Records which Lua table stands for each native class, and converts object pointers to base
 * classes by following the declared bases, one upcast per step.
 */
#include "lua/bind/ClassInfo.h"

#include "ovs/Fatal.h"

#include <utility>

namespace lua::bind {

void ClassInfo::setClassTable(lua_State* state) {
    if (*_classRef == LUA_NOREF) {
        // Linked only while no table is set; linking again on a replacement would turn the list
        // into a cycle.
        _nextRegistered = std::exchange(_firstRegistered, this);
    } else {
        luaL_unref(state, LUA_REGISTRYINDEX, *_classRef);
    }
    *_classRef = luaL_ref(state, LUA_REGISTRYINDEX);
}

void ClassInfo::forgetClassTables() {
    for (ClassInfo* info = std::exchange(_firstRegistered, nullptr); info; info = info->_nextRegistered) {
        *info->_classRef = LUA_NOREF;
    }
}

void ClassInfo::addBase(ClassInfo const& base, Upcast upcast) {
    for (Base& slot : _bases) {
        if (!slot.info || slot.info == &base) {
            slot = {&base, upcast};
            return;
        }
    }
    OVS_ASSERT_MSG(false, "a bound class has too many direct bases");
}

void* ClassInfo::_convertToBase(void* object, ClassInfo const& target) const {
    for (Base const& base : _bases) {
        if (!base.info) {
            break;
        }
        // Upcast before recursing, since a base may lie at another address; the search is depth
        // first.
        if (void* const converted = base.info->convert(base.upcast(object), target)) {
            return converted;
        }
    }
    return nullptr;
}

} // namespace lua::bind
