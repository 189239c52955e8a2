#pragma once

#include "lua/bind/ClassInfo.h"

#include <string_view>

namespace lua::bind {

/// A namespace or class table while it is being filled: the part of `Namespace` and `Class` that needs no
/// templates, and the interface for generated bindings. It keeps its tables on the Lua stack, so scopes must
/// end in the reverse order of their start.
///
/// Beside the table that scripts see, a scope has two hidden ones. `__index` answers from the first:
/// functions, constants, and getters, which it calls. `__newindex` finds the setters in the second.
class Scope {
public:
    Scope(Scope const&) = delete;
    Scope& operator=(Scope const&) = delete;
    ~Scope() { lua_settop(_state, _table - 1); }

    lua_State* state() const { return _state; }

    void addFunction(std::string_view name, lua_CFunction function);

    /// Adds a function whose first upvalue is the light userdata `context`.
    void addClosure(std::string_view name, lua_CFunction function, void const* context);

    /// A constant is answered on each read and never stored, so an assignment to its name shadows it.
    void addConstant(std::string_view name, float value);

    /// A variable of the namespace, or a field of the class's handles. Both accessors find the handle or
    /// table at index 1; the setter, if any, finds the value on top.
    void addProperty(std::string_view name, lua_CFunction getter, lua_CFunction setter);

protected:
    /// For a subclass that has pushed the visible table and the two hidden ones.
    explicit Scope(lua_State* state) : _state(state), _table(lua_gettop(state) - 2) {}

    /// From now on the visible table, or a class's handles, answer with the members that they do not hold.
    void _enableLookup();

    lua_State* _state;
    int _table;

private:
    int _members() const { return _table + 1; }
    int _setters() const { return _table + 2; }
};

/// A namespace table, made if need be. Several binding files may add to one.
class NamespaceScope : public Scope {
public:
    /// `path` is dotted, as in "net.http"; the empty path is the globals table.
    NamespaceScope(lua_State* state, std::string_view path) : Scope(_open(state, path)), _path(path) {
        _enableLookup();
    }

    std::string_view path() const { return _path; }

private:
    friend class ClassScope;

    static lua_State* _open(lua_State* state, std::string_view path);

    std::string_view _path;
};

/// A new class table, which replaces whatever had its name.
class ClassScope : public Scope {
public:
    /// A class without members has no `__index`: indexing its handles is an error, as for any userdata.
    ClassScope(NamespaceScope const& parent, std::string_view name, ClassInfo& type, bool hasMembers = true);

    /// Adds `__gc`, which frees an object that Lua owns.
    void addFinaliser();

    /// Adds `__gc`, and `delete`, which frees an object that the script owns.
    void addDestructors();

private:
    static lua_State* _open(NamespaceScope const& parent, std::string_view name);

    ClassInfo& _type;
};

/// Registers a class table that has only `__gc` and lies in no namespace, for opaque values that Lua owns.
void registerBoxClass(lua_State* state, ClassInfo& type);

} // namespace lua::bind
