/*
 * Passes the events of one animation network on to script functions registered by event name. The
 * handler is subscribed to the network from its constructor to its destructor.
 */
#include "asset/LuaAnimEventHandler.h"

#include "anim/Network.h"

namespace asset {

LuaAnimEventHandler::LuaAnimEventHandler(anim::Network& network) : _network(network) {
    _network.addListener(this);
}

LuaAnimEventHandler::~LuaAnimEventHandler() {
    _network.removeListener(this);
}

void LuaAnimEventHandler::registerListener(char const* eventName, luax::Object const& listener) {
    _listeners.registerListener(eventName, listener.toFunction());
}

void LuaAnimEventHandler::unregisterListener(char const* eventName) {
    _listeners.unregisterListener(eventName);
}

void LuaAnimEventHandler::onEvent(anim::Event const& event, anim::EventPhase phase) {
    if (phase == anim::EventPhase::Started) {
        // The name serves as the key and as the function's argument. Nothing may follow this call,
        // since the function may have destroyed the handler.
        _listeners.raise(event.name, event.name);
    }
}

} // namespace asset
