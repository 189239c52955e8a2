#pragma once

#include "game/net/proto/BufferInputZeroStream.h"
#include "luax/ListenerTable.h"
#include "net/rpc/Addressable.h"

namespace net::chat {

/// Where a chat service's events reach the scripts. The service owns it. Any thread may post to it; all else
/// is for the UI thread.
class LuaEventHandler final : public rpc::Addressable<LuaEventHandler> {
    /// Script handles of `data` die when the listener returns.
    void onServerMsg(cstl::RefPtr<proto::BufferInputZeroStream> data, char const* id);
    void onFailedConnect();
    void onConnected();
    void onDisconnect();

    luax::ListenerTable _listeners{"net::chat::LuaEventHandler"};

public:
    /// The events have the names of the methods.
    void registerListener(char const* name, luax::Object const& listener);
    void unregisterListener(char const* name);

    RPC_METHOD(onServerMsg);
    RPC_METHOD(onFailedConnect);
    RPC_METHOD(onConnected);
    RPC_METHOD(onDisconnect);
};

} // namespace net::chat
