#pragma once

#include "game/input/text/TextMessage.h"
#include "game/monetization/products/RpcProductMessage.h"
#include "game/net/proto/LuaAsyncArg.h"
#include "luax/ListenerTable.h"
#include "net/rpc/Addressable.h"

namespace net {

/// Where network and platform results reach the scripts. The network manager owns it.
///
/// The methods belong to the UI thread and call the scripts at once. Any thread may post one, as
/// `rpc_<method>(...)`, for the manager's next update.
class LuaEventHandler final : public rpc::Addressable<LuaEventHandler> {
public:
    LuaEventHandler();

    void registerListener(char const* name, luax::Object const& listener);
    void unregisterListener(char const* name);

    // The duel.
    void onConnected();
    void onConnectFailed();
    void sendLuaMessage(char const* text);
    void onDisconnected();
    void onDisconnectedFromServer();

    // Sign-in and purchases. Script handles of `products` die when the listener returns.
    void loginCallback(bool isSignedIn, char const* playerId, char const* playerName);
    void productCallback(cstl::RefPtr<monetizationHelper::RpcProductMessage> products);
    void productFailedCallback();
    void purchaseCallback(char const* productId, bool isPurchased, char const* receipt);

    // The ends of a function call, a download, a download into the cache and a procedure call.
    void asyncRpcFunc(cstl::RefPtr<proto::LuaAsyncArg> result);
    void asyncRpcFuncNonRpcResult(cstl::RefPtr<proto::LuaAsyncArg> result);
    void asyncRpcFuncNoBuffer(cstl::RefPtr<proto::LuaAsyncArg> result);
    void asyncRpcProc(cstl::RefPtr<proto::LuaAsyncArgDeleteLater> result);
    void asyncOnServerReturnedError();

    /// With the time spent in the background.
    void onAwake(uint32_t seconds);

    // The screen keyboard. Script handles of `message` die when the listener returns.
    void inputText(cstl::RefPtr<input::TextMessage> message);
    void onKeyboardHide();
    /// Scripts know this as "onKeyboardHide" too.
    void onNameWasRemoved();

    RPC_METHOD(onConnected);
    RPC_METHOD(onConnectFailed);
    RPC_METHOD(sendLuaMessage);
    RPC_METHOD(onDisconnected);
    RPC_METHOD(onDisconnectedFromServer);
    RPC_METHOD(loginCallback);
    RPC_METHOD(productCallback);
    RPC_METHOD(productFailedCallback);
    RPC_METHOD(purchaseCallback);
    RPC_METHOD(asyncRpcFunc);
    RPC_METHOD(asyncRpcFuncNonRpcResult);
    RPC_METHOD(asyncRpcFuncNoBuffer);
    RPC_METHOD(asyncRpcProc);
    RPC_METHOD(onAwake);
    RPC_METHOD(asyncOnServerReturnedError);
    RPC_METHOD(inputText);
    RPC_METHOD(onKeyboardHide);
    RPC_METHOD(onNameWasRemoved);

private:
    luax::ListenerTable _listeners;
};

} // namespace net
