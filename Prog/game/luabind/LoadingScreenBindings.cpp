/*
 * Lets Lua scripts begin, change and end the loading screen, ask whether it is on, and lock or
 * unlock Flash.
 */
#include "game/gm/LoadingScreen.h"
#include "lua/bind/Namespace.h"
#include "swf/FlashInstance.h"

using namespace lua::bind;

void registerLoadingScreenBindings(lua_State* state) {
    // The lambdas fix the first two entries to one movie argument, which may be nil.
    Namespace(state, "gm")
        .function<NilAllowed>("loadingScreenBegin",
                              [](swf::FlashInstance* movie) { gm::loadingScreenBegin(movie); })
        .function<NilAllowed>("loadingScreenChange",
                              [](swf::FlashInstance* movie) { gm::loadingScreenChange(movie); })
        .function<&gm::loadingScreenEnd>("loadingScreenEnd")
        .function<&gm::isLoadingOn>("isLoadingOn")
        .function<&gm::lockFlash>("lockFlash")
        .function<&gm::unlockFlash>("unlockFlash");
}
