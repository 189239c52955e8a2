/*
 * Raises named events on the scripts' listeners and finishes their asynchronous requests. Events
 * go through one listener table. The end of a function call or download takes the callback out of
 * its argument instead, and tells it whether the request failed. Server errors in function and
 * procedure calls go round the callback and come out as the common event "onServerReturnedError".
 */
#include "game/net/LuaEventHandler.h"

#include "game/net/LentToScripts.h"
#include "game/net/http/AsyncRequest.h"
#include "game/net/proto/RpcEnvelope.h"
#include "ovs/Log.h"

namespace net {
namespace {

using Outcome = http::AsyncRequest::Outcome;
using proto::BufferInputZeroStream;

constexpr char const* logChannel = "LuaEventHandler";

/// The stream becomes the script's; a null one is the failure.
void callWithResult(luax::Function const& callback, std::unique_ptr<BufferInputZeroStream> stream) {
    if (callback) {
        // Worked out beforehand, because `release` empties the pointer and the order in which
        // arguments are evaluated isn't fixed.
        bool const failed = !stream;
        callback.call(luax::fromNative(lua::bind::toScript(stream.release())), failed);
    }
}

} // namespace

LuaEventHandler::LuaEventHandler() : _listeners(logChannel) {}

void LuaEventHandler::registerListener(char const* name, luax::Object const& listener) {
    _listeners.registerListener(name, listener.toFunction(true));
}

void LuaEventHandler::unregisterListener(char const* name) {
    _listeners.unregisterListener(name);
}

void LuaEventHandler::onConnected() {
    _listeners.raise("onConnected");
}

void LuaEventHandler::onConnectFailed() {
    _listeners.raise("onConnectFailed");
}

void LuaEventHandler::sendLuaMessage(char const* text) {
    _listeners.raise("onLuaMessage", text);
}

void LuaEventHandler::onDisconnected() {
    _listeners.raise("onDisconnected");
}

void LuaEventHandler::onDisconnectedFromServer() {
    _listeners.raise("onDisconnectedFromServer");
}

void LuaEventHandler::loginCallback(bool isSignedIn, char const* playerId, char const* playerName) {
    _listeners.raise("onLoginCallback", isSignedIn, playerId, playerName);
}

void LuaEventHandler::productCallback(cstl::RefPtr<monetizationHelper::RpcProductMessage> products) {
    // The loan is a temporary that lasts until the end of the statement, so the handle is good
    // while the listeners run and dies right after.
    _listeners.raise("onProductCallback", LentToScripts(products).handle());
}

void LuaEventHandler::productFailedCallback() {
    _listeners.raise("onProductFailedCallback");
}

void LuaEventHandler::purchaseCallback(char const* productId, bool isPurchased, char const* receipt) {
    _listeners.raise("onPurchaseCallback", productId, isPurchased, receipt);
}

void LuaEventHandler::asyncRpcFunc(cstl::RefPtr<proto::LuaAsyncArg> result) {
    std::optional<luax::Function> const callback = result->takeCallback();
    // Without a callback the result isn't examined, so no server error is raised either.
    if (!callback) {
        return;
    }
    // Tested before `failed`, so a refusal raises the common event whatever that flag says.
    if (result->request->outcome() == Outcome::Refused) {
        asyncOnServerReturnedError();
        return;
    }
    if (result->failed) {
        callWithResult(*callback, nullptr);
        return;
    }
    auto stream = proto::parseRpcAnswer(result->request->body());
    if (!stream) {
        OVS_LOG_ERROR(logChannel) << "Failed to parse server response";
    }
    // An unreadable answer counts as a server error. In both cases the callback is dropped without
    // being called.
    if (!stream || proto::isServerException(stream->bytes())) {
        asyncOnServerReturnedError();
    } else {
        callWithResult(*callback, std::move(stream));
    }
}

void LuaEventHandler::asyncRpcFuncNonRpcResult(cstl::RefPtr<proto::LuaAsyncArg> result) {
    if (std::optional<luax::Function> const callback = result->takeCallback()) {
        cstl::Bytes const body = result->request->body();
        auto stream = std::make_unique<BufferInputZeroStream>(body);
        // A stream whose size differs from the body's counts as a failure, so the script doesn't
        // get part of a download.
        bool const failed = result->failed || stream->bytes().size() != body.size();
        callWithResult(*callback, failed ? nullptr : std::move(stream));
    }
}

void LuaEventHandler::asyncRpcFuncNoBuffer(cstl::RefPtr<proto::LuaAsyncArg> result) {
    // The first test asks whether there was a callback to take, the second whether it can be
    // called. The other two endings leave the second to `callWithResult`.
    if (std::optional<luax::Function> const callback = result->takeCallback(); callback && *callback) {
        callback->call(result->failed);
    }
}

void LuaEventHandler::asyncRpcProc(cstl::RefPtr<proto::LuaAsyncArgDeleteLater> result) {
    http::AsyncRequest const& request = *result->request;
    // There is no callback to tell, so any other failure passes in silence. The body is read only
    // if the request was answered.
    if (request.outcome() == Outcome::Refused ||
        (request.outcome() == Outcome::Answered && proto::isServerError(request.body()))) {
        asyncOnServerReturnedError();
    }
}

void LuaEventHandler::asyncOnServerReturnedError() {
    OVS_LOG_REPORT(logChannel) << "Processing asyncOnServerReturnedError";
    _listeners.raise("onServerReturnedError");
}

void LuaEventHandler::onAwake(uint32_t seconds) {
    _listeners.raise("onAwake", seconds);
}

void LuaEventHandler::inputText(cstl::RefPtr<input::TextMessage> message) {
    _listeners.raise("inputText", LentToScripts(message).handle());
}

void LuaEventHandler::onKeyboardHide() {
    _listeners.raise("onKeyboardHide");
}

void LuaEventHandler::onNameWasRemoved() {
    onKeyboardHide();
}

} // namespace net
