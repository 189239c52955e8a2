#pragma once

#include "cstl/RefPtr.h"
#include "game/net/proto/BufferInputZeroStream.h"
#include "luax/ListenerTable.h"

namespace net::chat {

/// Where a chat service's events reach the scripts. The service owns it. UI thread only.
class LuaEventHandler final {
public:
    /// The events have the names of the methods.
    void registerListener(char const* name, luax::Object const& listener);
    void unregisterListener(char const* name);

    /// Script handles of `data` die when the listener returns.
    void onServerMsg(cstl::RefPtr<proto::BufferInputZeroStream> data, char const* id);
    void onFailedConnect();
    void onConnected();
    void onDisconnect();

private:
    luax::ListenerTable _listeners{"net::chat::LuaEventHandler"};
};

} // namespace net::chat
