/*
 * Fills a fresh state in two steps: native bindings first, then the embedded scripts, which can
 * therefore use those bindings as they load. The scripts run in a fixed order, and the first
 * failure stops the rest.
 */
#include "lua/system/BootChunks.h"

#include "embedded/Class.lua.h"
#include "embedded/Containers.lua.h"
#include "embedded/EventsHandler.lua.h"
#include "embedded/Modules.lua.h"
#include "embedded/Threading.lua.h"
#include "lua/ModuleManager.h"
#include "lua/system/HostFunctions.h"
#include "lua/system/Instance.h"
#include "lua/wrap/Messenger.h"

namespace lua::system {

bool runBootChunks(Instance const& instance) {
    registerHostFunctions(instance.state());
    wrap::Messenger::registerBindings(instance.state());
    ModuleManager::registerBindings(instance.state());
    // The leading "=" makes Lua show the chunk name as it stands in messages and tracebacks.
    return instance.runChunk(embedded::Class_lua, "=Class.lua") &&
           instance.runChunk(embedded::Containers_lua, "=Containers.lua") &&
           instance.runChunk(embedded::EventsHandler_lua, "=EventsHandler.lua") &&
           instance.runChunk(embedded::Threading_lua, "=Threading.lua") &&
           instance.runChunk(embedded::Modules_lua, "=Modules.lua");
}

} // namespace lua::system
