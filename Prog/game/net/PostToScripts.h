#pragma once

#include "game/net/Manager.h"

namespace net {

/// Posts a call of the Lua event handler.
///
///     postToScripts(&LuaEventHandler::onAwake, seconds);
template <class... Parameters, class... Args>
void postToScripts(void (LuaEventHandler::*method)(Parameters...), Args const&... arguments) {
    static_assert((!std::is_pointer_v<Args> && ...), "the call may outlive what they point to");
    postToScripts([=] { (Manager::instance()->getLuaEventHandler()->*method)(arguments...); });
}

} // namespace net
