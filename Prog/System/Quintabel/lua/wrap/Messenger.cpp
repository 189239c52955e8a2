/*
 * Makes `Messenger` available to scripts. One lambda stores the handler and is bound under three
 * names: a global function, a function in `lua.wrap` and a method of the class.
 */
#include "lua/wrap/Messenger.h"

#include "lua/bind/Namespace.h"

namespace lua::wrap {

void Messenger::registerBindings(lua_State* state) {
    auto const setHandler = [](Messenger& messenger, bind::AnyValue handler) {
        // `setFromTop` reads the top of the stack, while the argument may lie lower.
        handler.pushTo(handler.state);
        messenger._handler.setFromTop(handler.state);
    };
    bind::Namespace(state).function("lua_wrap_setMessengerHandler", setHandler);
    bind::Namespace(state, "lua.wrap")
        .function("setMessengerHandler", setHandler)
        .beginClass<Messenger>("Messenger")
        .constructor<>()
        .function("setHandler", setHandler);
}

} // namespace lua::wrap
