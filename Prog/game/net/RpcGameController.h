#pragma once

#include "cstl/WeakHandle.h"
#include "game/net/LuaEventHandler.h"
#include "game/net/events/PeerEvents.h"
#include "net/rpc/Addressable.h"

#include <optional>
#include <string>

namespace net {

/// Both ends of a duel's message channel: `rpc_sendLuaMessage` goes to the opponent's controller, whose
/// method runs on the tunnel's reader thread and posts the text to its scripts. The network manager owns it.
class RpcGameController final : public rpc::Addressable<RpcGameController>,
                                public cstl::HandleTarget<RpcGameController> {
    void sendLuaMessage(char const* text) {
        auto const copy = text ? std::optional<std::string>(text) : std::nullopt;
        _events->postReceived(copy ? copy->size() : 0,
                              [this, copy] { _eventHandler.sendLuaMessage(copy ? copy->c_str() : nullptr); });
    }

    // An opponent must not be able to fake a sign-in or a purchase, so these do nothing. They are declared
    // because every call carries a digest of all five names.
    void loginCallback(bool, char const*, char const*) {}
    void productCallback(cstl::RefPtr<monetizationHelper::RpcProductMessage>) {}
    void productFailedCallback() {}
    void purchaseCallback(char const*, bool, char const*) {}

    cstl::RefPtr<PeerEvents> const _events;
    LuaEventHandler& _eventHandler;

public:
    RpcGameController(cstl::RefPtr<PeerEvents> events, LuaEventHandler& eventHandler)
        : _events(std::move(events)), _eventHandler(eventHandler) {}
    ~RpcGameController() override { detach(); }

    RPC_METHOD(sendLuaMessage);

private:
    RPC_METHOD(loginCallback);
    RPC_METHOD(productCallback);
    RPC_METHOD(productFailedCallback);
    RPC_METHOD(purchaseCallback);
};

} // namespace net
