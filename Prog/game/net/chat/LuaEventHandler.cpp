/*
 * Passes what a chat service reports to the script listener registered under the event's name.
 */
#include "game/net/chat/LuaEventHandler.h"

#include "game/net/LentToScripts.h"

namespace net::chat {

void LuaEventHandler::registerListener(char const* name, luax::Object const& listener) {
    _listeners.registerListener(name, listener.toFunction(true));
}

void LuaEventHandler::unregisterListener(char const* name) {
    _listeners.unregisterListener(name);
}

void LuaEventHandler::onServerMsg(cstl::RefPtr<proto::BufferInputZeroStream> data, char const* id) {
    // The wrapper is a temporary, so it lives until `raise` has returned, and the listener's use
    // of the stream falls within that time.
    _listeners.raise("onServerMsg", LentToScripts(data).handle(), id);
}

void LuaEventHandler::onFailedConnect() {
    _listeners.raise("onFailedConnect");
}

void LuaEventHandler::onConnected() {
    _listeners.raise("onConnected");
}

void LuaEventHandler::onDisconnect() {
    _listeners.raise("onDisconnect");
}

} // namespace net::chat
