/*
 * Connects native code with the Lua state's globals and registers the wrapper classes. When a
 * script calls a class table, `wrapValue` takes the value from stack slot 2 and puts an object
 * holding it into Lua's heap, where the finaliser of its class belongs to it.
 */
#include "luax/InteropManager.h"

#include "lua/bind/Namespace.h"
#include "luax/CachedTable.h"
#include "luax/Table.h"

namespace luax {
namespace {

using namespace lua::bind;

/// `luax.Object(value)`: the class table is the first operand of its `__call`.
template <class T>
int wrapValue(lua_State* state) {
    return toCollector<&destroyInLuaHeap<T>>(createInLuaHeap<T>(Object(state, 2))).pushTo(state);
}

template <class T>
void describeWrapper(Class<T>& wrapper) {
    wrapper.addFinaliser();
    wrapper.addFunction("__call", &wrapValue<T>);
}

} // namespace

InteropManager::InteropManager() {
    lua_State* const state = lua::system::state();
    if (!state) {
        return;
    }
    Namespace luax(state, "luax");
    luax.beginClass<Object>("Object").with(describeWrapper<Object>);
    luax.beginClass<Table>("Table")
        .base<Object>()
        .with(describeWrapper<Table>)
        .method("asLuaTable", [](Table table) { return table; });
}

Object InteropManager::getGlobal(char const* name) {
    lua_State* const state = lua::system::state();
    // The pseudo-index works like a stack slot, so the globals are read as a plain `Table`,
    // `__index` included.
    return state ? Table(Object(state, LUA_GLOBALSINDEX)).get(name) : Object();
}

void InteropManager::reloadCachedTables() {
    CachedTableBase::reloadAll();
}

} // namespace luax
