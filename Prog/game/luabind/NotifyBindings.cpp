/*
 * Makes the GameNotify singleton available to Lua as notify.GameNotify, with three setters for
 * times and no way to read them back.
 */
#include "game/notify/GameNotify.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using notify::GameNotify;

void registerNotifyBindings(lua_State* state) {
    Namespace(state, "notify")
        .beginClass<GameNotify>("GameNotify")
        .singleton("instance")
        .method<&GameNotify::setComeBackTime>("setComeBackTime")
        .method<&GameNotify::setTimeToManaRestore>("setTimeToManaRestore")
        .method<&GameNotify::setTimeToTournamentTimeout>("setTimeToTournamentTimeout");
}
