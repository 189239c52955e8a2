/*
 * Fills namespace and class tables for scripts and answers their reads and writes at run time. A
 * scope keeps three adjacent stack slots: the visible table, the members and the setters.
 * Registration writes into these, and the closures installed as `__index` and `__newindex` carry
 * the members or setters table as their upvalue. Namespaces find their hidden tables again through
 * the registry, while each class scope starts with new ones.
 */
#include "lua/bind/Scope.h"

#include "lua/bind/Handle.h"

#include <algorithm>

namespace lua::bind {
namespace {

// Their addresses name the registry's tables that map each namespace to its hidden tables.
char membersOfNamespaces;
char settersOfNamespaces;

/// Enough for a scope's tables and for the work of adding to them.
constexpr int scopeStackSlots = 12;

/// Accessors lie in the hidden tables as light userdata, which tells them from methods.
lua_CFunction toAccessor(lua_State* state, int index) {
    // Gives null for a function, number or nil, so callers can treat those as "no accessor".
    return reinterpret_cast<lua_CFunction>(lua_touserdata(state, index));
}

void pushAccessor(lua_State* state, lua_CFunction accessor) {
    lua_pushlightuserdata(state, reinterpret_cast<void*>(accessor));
}

// The raw lookup replaces the key with what the members table holds. A getter is called directly
// on this stack, so it finds self at index 1; a method, constant or nil is returned as it is.
int findMember(lua_State* state) {
    lua_settop(state, 2);
    lua_rawget(state, lua_upvalueindex(1));
    lua_CFunction const getter = toAccessor(state, -1);
    return getter ? getter(state) : 1;
}

// lua_rawset raises an error for a nil or NaN key, so assignMember drops such an assignment
// instead.
bool isValidKey(lua_State* state, int index) {
    // Only NaN differs from itself.
    return !lua_isnil(state, index) && lua_rawequal(state, index, index);
}

/// Handles drop what no setter takes; namespace and class tables store it.
int assignMember(lua_State* state) {
    lua_settop(state, 3);
    // The lookup consumes this copy, so key and value stay at 2 and 3. Once its result is popped,
    // the value is on top, as the setter and the rawset need.
    lua_pushvalue(state, 2);
    lua_rawget(state, lua_upvalueindex(1));
    lua_CFunction const setter = toAccessor(state, -1);
    lua_pop(state, 1);
    if (setter) {
        setter(state);
    } else if (lua_istable(state, 1) && isValidKey(state, 2)) {
        // Being raw, this doesn't start `__newindex` again, which would recurse without end.
        lua_rawset(state, 1);
    }
    return 0;
}

// `__gc` uses the `owned` form and `delete` the other, so each leaves alone the objects that the
// other frees. The type check comes first because scripts can pass any value as self.
template <bool owned>
int destroySelf(lua_State* state) {
    auto const& type = *static_cast<ClassInfo const*>(lua_touserdata(state, lua_upvalueindex(1)));
    if (toObject(state, 1, type) && toHandle(state, 1)->owned == owned) {
        destroyObject(state, 1);
    }
    return 0;
}

/// Gives the class table on top its `__gc`.
void registerFinaliser(lua_State* state, ClassInfo& type) {
    lua_pushlightuserdata(state, &type);
    mwrapper_registerMetamethod(state, "__gc", &destroySelf<true>, 1);
}

// The namespace table itself is the key in the directory, so a later scope for the same namespace
// gets the same hidden table. Only that table is left on the stack.
void pushHiddenTable(lua_State* state, void const* directory, int namespaceTable) {
    pushPrivateTable(state, directory);
    lua_pushvalue(state, namespaceTable);
    lua_rawget(state, -2);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        lua_newtable(state);
        lua_pushvalue(state, namespaceTable);
        lua_pushvalue(state, -2);
        lua_rawset(state, -4);
    }
    lua_remove(state, -2);
}

} // namespace

// The visible copy serves direct access through the table, and the one among the members serves
// lookups through `__index`, such as those on handles.
void Scope::addFunction(std::string_view name, lua_CFunction function) {
    lua_pushvalue(_state, _table);
    lua_rawgeti(_state, LUA_REGISTRYINDEX, mwrapper_registerFunction(_state, name, function));
    rawSetField(_state, _members(), name);
    lua_pop(_state, 1);
}

void Scope::addClosure(std::string_view name, lua_CFunction function, void const* context) {
    lua_pushlightuserdata(_state, const_cast<void*>(context));
    lua_pushcclosure(_state, function, 1);
    lua_pushvalue(_state, -1);
    rawSetField(_state, _table, name);
    rawSetField(_state, _members(), name);
}

void Scope::addConstant(std::string_view name, float value) {
    lua_pushnumber(_state, value);
    rawSetField(_state, _members(), name);
}

void Scope::addProperty(std::string_view name, lua_CFunction getter, lua_CFunction setter) {
    pushAccessor(_state, getter);
    rawSetField(_state, _members(), name);
    // Without a setter, `__newindex` is not installed here. Further setters replace the closure
    // with an equal one over the same table.
    if (setter) {
        pushAccessor(_state, setter);
        rawSetField(_state, _setters(), name);
        lua_pushvalue(_state, _table);
        lua_pushvalue(_state, _setters());
        mwrapper_registerMetamethod(_state, "__newindex", &assignMember, 1);
        lua_pop(_state, 1);
    }
}

void Scope::_enableLookup() {
    lua_pushvalue(_state, _table);
    lua_pushvalue(_state, _members());
    mwrapper_registerMetamethod(_state, "__index", &findMember, 1);
    lua_pop(_state, 1);
}

lua_State* NamespaceScope::_open(lua_State* state, std::string_view path) {
    lua_checkstack(state, scopeStackSlots);
    mwrapper_beginModule(state);
    while (!path.empty()) {
        std::string_view const name = path.substr(0, path.find('.'));
        mwrapper_openNamespace(state, name);
        lua_remove(state, -2);
        // For "net.http" this removes 4 characters, leaving "http"; then the minimum of 5 and 4
        // empties the path. Without the minimum, the last part would remove more than there is.
        path.remove_prefix(std::min(name.size() + 1, path.size()));
    }
    int const table = lua_gettop(state);
    // The order matters: the Scope constructor counts back from the top, with members at `_table +
    // 1` and setters at `_table + 2`.
    pushHiddenTable(state, &membersOfNamespaces, table);
    pushHiddenTable(state, &settersOfNamespaces, table);
    return state;
}

ClassScope::ClassScope(NamespaceScope const& parent, std::string_view name, ClassInfo& type, bool hasMembers)
    : Scope(_open(parent, name)), _type(type) {
    lua_pushvalue(_state, _table);
    type.setClassTable(_state);
    if (hasMembers) {
        _enableLookup();
    }
}

lua_State* ClassScope::_open(NamespaceScope const& parent, std::string_view name) {
    lua_State* const state = parent._state;
    lua_checkstack(state, scopeStackSlots);
    // The parent's hidden tables lie above its visible one, so a copy is brought to the top for
    // mwrapper_openClass and removed afterwards.
    lua_pushvalue(state, parent._table);
    mwrapper_openClass(state, name);
    lua_remove(state, -2);
    lua_newtable(state);
    lua_newtable(state);
    return state;
}

void ClassScope::addFinaliser() {
    lua_pushvalue(_state, _table);
    registerFinaliser(_state, _type);
    lua_pop(_state, 1);
}

void ClassScope::addDestructors() {
    addFinaliser();
    // The context becomes upvalue 1, where destroySelf reads the type, just as in
    // registerFinaliser.
    addClosure("delete", &destroySelf<false>, &_type);
}

void registerBoxClass(lua_State* state, ClassInfo& type) {
    lua_newtable(state);
    // As its own metatable, the table receives `__gc` itself.
    lua_pushvalue(state, -1);
    lua_setmetatable(state, -2);
    registerFinaliser(state, type);
    type.setClassTable(state);
}

} // namespace lua::bind
