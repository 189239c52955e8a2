/*
 * Gives scripts the namespace `dbg`, with listeners and a switch for cheat input and a function
 * that shows or hides debug information.
 */
#include "game/dbg/CheatInput.h"
#include "game/dbg/FpsMeter.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;

namespace dbg {
// The declaration is enough, because the type only serves as a tag for the script class `Dbg`,
// whose one entry is a free function.
class Dbg;
}

void registerDbgBindings(lua_State* state) {
    using dbg::CheatInput;

    Namespace names(state, "dbg");
    names.beginClass<CheatInput>("CheatInput")
        .singleton("instance")
        .method<&CheatInput::registerListener>("registerListener")
        .method<&CheatInput::unregisterListener>("unregisterListener")
        .method<&CheatInput::setEnabled>("setEnabled")
        .method<&CheatInput::isEnabled>("isEnabled");

    names.beginClass<dbg::Dbg>("Dbg").function<&dbg::setDebugInfoVisibility>("setDebugInfoVisibility");
}
