#pragma once

#include "game/net/Manager.h"

namespace net {

/// Posts a call of the Lua event handler for the next update, from any thread. Scripts also run before the
/// network manager has started and after it has stopped; the call is then dropped.
///
///     postToScripts(&LuaEventHandler::rpc_onAwake, seconds);
template <class Method, class... Args>
void postToScripts(Method LuaEventHandler::*method, Args const&... arguments) {
    static_assert((!std::is_pointer_v<Args> && ...), "the call may outlive what they point to");
    social::AnswerQueue::post([=] { (Manager::instance()->getLuaEventHandler()->*method)(arguments...); });
}

} // namespace net
