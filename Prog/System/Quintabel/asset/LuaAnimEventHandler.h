#pragma once

#include "anim/Listener.h"
#include "cstl/WeakHandle.h"
#include "luax/ListenerTable.h"

namespace anim {
class Network;
}

namespace asset {

/// Calls a script's function, with the event's name, when that event of a network starts. The function may
/// destroy the handler and the network. UI thread.
class LuaAnimEventHandler final : public anim::Listener, public cstl::HandleTarget<LuaAnimEventHandler> {
public:
    /// The network must outlive the handler.
    explicit LuaAnimEventHandler(anim::Network& network);
    ~LuaAnimEventHandler() override;

    /// See `luax::ListenerTable`.
    void registerListener(char const* eventName, luax::Object const& listener);
    void unregisterListener(char const* eventName);

    void onEvent(anim::Event const& event, anim::EventPhase phase) override;

private:
    anim::Network& _network;
    luax::ListenerTable _listeners{"LuaAnimEventHandler"};
};

} // namespace asset
