/*
 * Lets scripts call `restartScripts` and `terminate` through a namespace named `terminate`.
 */
#include "game/gm/Terminate.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;

void registerTerminateBindings(lua_State* state) {
    Namespace(state, "terminate")
        .function<&terminate::restartScripts>("restartScripts")
        .function<&terminate::terminate>("terminate");
}
