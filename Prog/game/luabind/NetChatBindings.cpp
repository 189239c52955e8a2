/*
 * Exposes the chat service to Lua as net.chat. A script constructs a Service, connects it and
 * passes protobuf messages to it; the handler on which it registers listeners comes from the
 * service's getLuaEventHandler, since that class gets no constructor here.
 */
#include "game/net/chat/LuaEventHandler.h"
#include "game/net/chat/Service.h"
#include "lua/bind/Namespace.h"

#include <google/protobuf/message.h>

using namespace lua::bind;
using google::protobuf::Message;
using net::chat::LuaEventHandler;
using net::chat::Service;

void registerNetChatBindings(lua_State* state) {
    Namespace chat(state, "net.chat");
    // The sendMessage lambda takes the message by reference and passes its address on, so the
    // service gets no null message, while the id may be nil.
    chat.beginClass<Service>("Service")
        .constructor<NilAllowed, char const*>()
        .method<&Service::connect>("connect")
        .method<&Service::isConnected>("isConnected")
        .method<&Service::disconnect>("disconnect")
        .method<NilAllowed>("sendMessage", [](Service& self, Message const& message,
                                              char const* id) { return self.sendMessage(&message, id); })
        .method<&Service::processReceivedMessages>("processReceivedMessages")
        .method<&Service::getLuaEventHandler>("getLuaEventHandler");

    chat.beginClass<LuaEventHandler>("LuaEventHandler")
        .method<&LuaEventHandler::registerListener, NilAllowed>("registerListener")
        .method<&LuaEventHandler::unregisterListener, NilAllowed>("unregisterListener");
}
