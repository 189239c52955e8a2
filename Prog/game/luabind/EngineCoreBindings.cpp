/*
 * Registers the core bindings under `crt` and then runs the Lua prelude, which comes last because
 * it builds on them.
 */
#include "game/luabind/Registrars.h"
#include "lua/Prelude.h"
#include "lua/bind/Scope.h"

void registerEngineCoreLuaBindings(lua_State* state) {
    // The scope has a name so that it lasts until the function returns; a temporary would end
    // before the first registrar ran.
    lua::bind::NamespaceScope const crt(state, "crt");
    registerOvsBindings(state);
    registerOvssBindings(state);
    registerStringBufferBindings(state);
    registerFsBindings(state);
    registerFsConstants(state);
    registerRectBindings(state);
    registerLengthStringBindings(state);
    registerSbfBindings(state);

    registerMathBindings(state);
    registerKernelBindings(state);

    // The prelude derives from the timer class while it runs.
    registerLuaTimerBindings(state);
    setLuaPlatformGlobals();
    runLuaPrelude();
}
