/*
 * Lets Lua switch game input on and off through one static flag, without an instance. The
 * registration itself sets the flag to true.
 */
#include "game/gm/ProcessInput.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;

void registerProcessInputBindings(lua_State* state) {
    // What the scripts before a restart have disabled.
    gm::ProcessInput::enableInput = true;
    Namespace(state, "gm")
        .beginClass<gm::ProcessInput>("ProcessInput")
        .function("setInputEnabled", [](bool enabled) { gm::ProcessInput::enableInput = enabled; })
        .function("isInputEnabled", [] { return gm::ProcessInput::enableInput; });
}
