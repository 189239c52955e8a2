#pragma once

#include "cstl/RefPtr.h"
#include "game/input/text/TextMessage.h"
#include "game/monetization/products/RpcProductMessage.h"
#include "game/net/proto/LuaAsyncArg.h"
#include "luax/ListenerTable.h"

namespace net {

/// Where network and platform results reach the scripts. The network manager owns it.
///
/// The methods belong to the UI thread and call the scripts at once. `postToScripts` puts off such a call
/// until the manager's next update.
class LuaEventHandler final {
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

private:
    luax::ListenerTable _listeners;
};

} // namespace net
