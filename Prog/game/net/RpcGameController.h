#pragma once

#include "cstl/WeakHandle.h"
#include "game/net/LuaEventHandler.h"

namespace net {

/// Both ends of a duel's message channel: `rpc_sendLuaMessage` goes to the opponent's controller, whose
/// method runs on the tunnel's reader thread and posts the text to its scripts. The network manager owns it.
class RpcGameController final : public rpc::Addressable<RpcGameController>,
                                public cstl::HandleTarget<RpcGameController> {
    void sendLuaMessage(char const* text) { _eventHandler.rpc_sendLuaMessage(text); }

    // An opponent must not be able to fake a sign-in or a purchase, so these do nothing. They are declared
    // because every call carries a digest of all five names.
    void loginCallback(bool, char const*, char const*) {}
    void productCallback(cstl::RefPtr<monetizationHelper::RpcProductMessage>) {}
    void productFailedCallback() {}
    void purchaseCallback(char const*, bool, char const*) {}

    LuaEventHandler& _eventHandler;

public:
    explicit RpcGameController(LuaEventHandler& eventHandler) : _eventHandler(eventHandler) {}
    ~RpcGameController() override { detach(); }

    RPC_METHOD(sendLuaMessage);

private:
    RPC_METHOD(loginCallback);
    RPC_METHOD(productCallback);
    RPC_METHOD(productFailedCallback);
    RPC_METHOD(purchaseCallback);
};

} // namespace net
