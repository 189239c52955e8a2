/*
 * Lets Lua read and write text properties by name through the StorageManager singleton. A nil
 * value reaches the manager as null, while a call with a nil name does nothing.
 */
#include "game/propertyStorage/StorageManager.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using propertyStorage::StorageManager;

namespace {

/// Only the value may be nil.
void setProperty(StorageManager& self, char const* name, char const* value) {
    if (name) {
        self.setProperty(name, value);
    }
}

} // namespace

void registerPropertyStorageBindings(lua_State* state) {
    Namespace(state, "propertyStorage")
        .beginClass<StorageManager>("StorageManager")
        .singleton("instance")
        .method<&StorageManager::getProperty>("getProperty")
        .method<&setProperty, NilAllowed>("setProperty");
}
