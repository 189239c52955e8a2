/*
 * Gives Lua the network connection through the net::Manager singleton. The RpcGameController and
 * the LuaEventHandler have no constructor here, so scripts reach them through the manager's
 * getters. getPCName and getIP are bound as plain functions and need no manager instance.
 */
#include "game/net/Manager.h"
#include "game/net/RpcGameController.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using net::LuaEventHandler;
using net::Manager;
using net::RpcGameController;

void registerNetManagerBindings(lua_State* state) {
    Namespace space(state, "net");
    space.beginClass<Manager>("Manager")
        .singleton("instance")
        .method<&Manager::connect, NilAllowed>("connect")
        .method<&Manager::disconnect>("disconnect")
        .method<&Manager::isConnected>("isConnected")
        .method<&Manager::getRpcGameController>("getRpcGameController")
        .method<&Manager::getLuaEventHandler>("getLuaEventHandler")
        .function<&Manager::getPCName>("getPCName")
        .function<&Manager::getIP>("getIP")
        .method<&Manager::sendPing>("sendPing")
        .method<&Manager::setBackgroundGraceTime>("setBackgroundGraceTime");

    // A different type from net::chat::LuaEventHandler, and one that also offers loginCallback.
    space.beginClass<LuaEventHandler>("LuaEventHandler")
        .method<&LuaEventHandler::registerListener, NilAllowed>("registerListener")
        .method<&LuaEventHandler::unregisterListener, NilAllowed>("unregisterListener")
        .method<&LuaEventHandler::loginCallback, NilAllowed>("loginCallback");

    // The lambda passes only the text and returns nothing, so a script gets no result from the
    // call.
    space.beginClass<RpcGameController>("RpcGameController")
        .method<NilAllowed>("rpc_sendLuaMessage",
                            [](RpcGameController& self, char const* text) { self.rpc_sendLuaMessage(text); });
}
