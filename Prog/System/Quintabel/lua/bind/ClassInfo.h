#pragma once

#include "lua/bind/Runtime.h"

#include <type_traits>

namespace lua::bind {

/// What a handle knows about its native class: where its Lua class table is, and which bases it converts to.
/// Every type has one, registered or not; handles of an unregistered type simply have no metatable.
class ClassInfo {
public:
    using Upcast = void* (*)(void* object);

    constexpr explicit ClassInfo(int* classRef) : _classRef(classRef) {}

    /// LUA_NOREF while the running state has no class table for the type.
    int classRef() const { return *_classRef; }

    /// Makes the table on top the class table, and pops it.
    void setClassTable(lua_State* state);

    /// Forgets every class table, once their state has closed.
    static void forgetClassTables();

    /// Does nothing for a base that is known already.
    void addBase(ClassInfo const& base, Upcast upcast);

    /// `object`, which is of this class, as a pointer to `target`; null unless that is this class or a base.
    void* convert(void* object, ClassInfo const& target) const {
        return &target == this ? object : _convertToBase(object, target);
    }

private:
    struct Base {
        ClassInfo const* info = nullptr;
        Upcast upcast = nullptr;
    };

    static constexpr int maxDirectBases = 3;

    void* _convertToBase(void* object, ClassInfo const& target) const;

    static inline constinit ClassInfo* _firstRegistered = nullptr;

    int* _classRef;
    ClassInfo* _nextRegistered = nullptr;
    Base _bases[maxDirectBases] = {};
};

namespace detail {
template <class T>
inline constinit ClassInfo classInfo{&mwrapper_classRef<T>::_classRef};
}

template <class T>
constexpr ClassInfo& classOf() {
    return detail::classInfo<std::remove_cv_t<T>>;
}

/// Lets handles of `Derived` stand wherever `Base`, or a declared base of it, is wanted. Neither type needs a
/// class table.
template <class Derived, class Base>
void declareBase() {
    classOf<Derived>().addBase(classOf<Base>(), [](void* object) -> void* {
        return static_cast<Base*>(static_cast<Derived*>(object));
    });
}

} // namespace lua::bind
