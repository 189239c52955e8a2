#pragma once

#include "game/net/Manager.h"

namespace net {

/// Posts a call of the Lua event handler for the next frame, from any thread. Scripts also run before the
/// network manager has started and after it has stopped; the call is then dropped.
///
///     postToScripts(&LuaEventHandler::rpc_onAwake, seconds);
template <class Method, class... Args>
void postToScripts(Method LuaEventHandler::*method, Args const&... arguments) {
    if (Manager* const manager = Manager::instance()) {
        (manager->getLuaEventHandler()->*method)(arguments...);
    }
}

} // namespace net
