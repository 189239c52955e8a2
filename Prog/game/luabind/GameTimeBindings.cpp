/*
 * Lets Lua scripts read the game time from the one shared Timer object.
 */
#include "game/gm/GameTimer.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;

void registerGmTimeBindings(lua_State* state) {
    Namespace(state, "gm_time")
        .beginClass<gm_time::Timer>("Timer")
        .singleton("instance")
        .method<&gm_time::Timer::getTime>("getTime");
}
