/*
 * Carries remote calls to the server as protobuf over HTTP. Blocking and asynchronous calls alike
 * put the argument's bytes and the method's id into one envelope, scramble it and serialize it as
 * the request's body. A blocking call then loops on its request until that is answered or given
 * up, and judges the answer itself. An asynchronous one hands its request to an event object,
 * which repeats it after failures, posts the result to the scripts and deletes itself.
 */
#include "game/net/proto/Service.h"

#include "game/net/PostToScripts.h"
#include "game/net/http/AsyncSendQueue.h"
#include "game/net/http/SyncRequest.h"
#include "game/net/proto/ConnectionLostDialog.h"
#include "game/net/proto/RpcEnvelope.h"
#include "game/net/proto/SerializeMessage.h"
#include "game/utils/Application.h"
#include "ovs/Log.h"
#include "protocol/rpc.pb.h"
#include "shell/Main.h"

namespace net::proto {
namespace {

using crt::ext::main::isTerminationRequested;
using Outcome = http::AsyncRequest::Outcome;

/// False when there is no method, or no memory for the argument.
bool buildRpcDescr(::rpc::RpcDescr& envelope, Service::Message const* argument, char const* method) {
    // The partial form accepts an argument that lacks required fields. A null argument leaves the
    // data unset, and the call still goes out.
    if (!method || (argument && !argument->SerializePartialToString(envelope.mutable_data()))) {
        return false;
    }
    envelope.set_id(method);
    scrambleRpcDescr(envelope);
    return true;
}

/// The body of a call's request; null, with an error in the log, when it can't be written.
std::unique_ptr<BufferOutputZeroStream> writeCall(http::Endpoint const& endpoint,
                                                  Service::Message const* argument, char const* method) {
    ::rpc::RpcDescr envelope;
    bool const isBuilt = buildRpcDescr(envelope, argument, method);
    auto body = isBuilt ? serializeMessage(envelope) : nullptr;
    if (!body) {
        OVS_LOG_ERROR(serviceLogChannel)
            << (isBuilt ? "Failed to serialize rpcDescr " : "Failed to serialize rpc message ")
            << endpoint.path() << ":" << method;
    }
    return body;
}

void reportServerError() {
    OVS_LOG_ERROR(serviceLogChannel) << "Server returned error";
    postToScripts(&LuaEventHandler::asyncOnServerReturnedError);
}

/// Sends an asynchronous call's request until it gets through. It belongs to itself from `start` on.
class RetryingEvent : public http::AsyncRequestEvent {
public:
    void start() { http::AsyncSendQueue::submit(request(), *this); }

private:
    virtual http::AsyncRequest& request() const = 0;
    virtual void post(bool failed) = 0;

    // Only the outcome `Failed` is tried again; any other ends the event, whatever `failed` says.
    // After `delete this` no member may be touched, so all that is left is to return a constant.
    Next onDone(bool failed) final {
        if (request().outcome() == Outcome::Failed && _mayRetry()) {
            return Next::Repeat;
        }
        utils::identity();
        post(failed);
        delete this;
        return Next::Forget;
    }

    // Deletes the event without posting, so the callback of an abandoned call is not run.
    void onAbandoned() final { delete this; }

    bool _mayRetry() {
        // The equality makes the dialog appear once per event: failures 1 and 2 skip this block,
        // the third shows the dialog and slows the request, and the fourth skips it again.
        if (++_failures == Service::dialogAttempt && !isTerminationRequested()) {
            _dialog.show();
            request().slowDown();
        }
        return !isTerminationRequested();
    }

    ConnectionLostDialog const _dialog;
    uint64_t _failures = 0;
};

class FuncDoneEvent final : public RetryingEvent {
public:
    FuncDoneEvent(std::unique_ptr<http::AsyncRequest> request, luax::Object const& callback)
        : _result(new LuaAsyncArg(std::move(request), callback)) {}

private:
    http::AsyncRequest& request() const override { return *_result->request; }

    void post(bool failed) override {
        _result->failed = failed;
        postToScripts(&LuaEventHandler::asyncRpcFunc, _result);
    }

    // Reference-counted, so that another holder can keep the request and its answer after the
    // event has deleted itself.
    cstl::RefPtr<LuaAsyncArg> const _result;
};

class ProcDoneEvent final : public RetryingEvent {
public:
    explicit ProcDoneEvent(std::unique_ptr<http::AsyncRequest> request)
        : _result(new LuaAsyncArgDeleteLater(std::move(request))) {}

private:
    http::AsyncRequest& request() const override { return *_result->request; }
    // Drops the flag, since this kind of call has no callback that could be told of a failure.
    void post(bool) override { postToScripts(&LuaEventHandler::asyncRpcProc, _result); }

    cstl::RefPtr<LuaAsyncArgDeleteLater> const _result;
};

} // namespace

// Sends an envelope with an id but no data, and without the scrambling that other calls get. There
// is no repeat and no dialog, and the content of the answer is not looked at.
bool Service::checkOnline() {
    ::rpc::RpcDescr envelope;
    envelope.set_id("checkOnline");
    auto const body = serializeMessage(envelope);
    if (!body) {
        OVS_LOG_ERROR(serviceLogChannel) << "Failed to serialize rpcDescr checkOnline";
        return false;
    }
    return http::SyncRequest(_endpoint, body->bytes()).sendAndWait();
}

bool Service::rpcProcCall(Message const* argument, char const* method) {
    auto const request = _call(argument, method);
    if (request && isServerError(request->body())) {
        reportServerError();
        return false;
    }
    return request != nullptr;
}

std::unique_ptr<BufferInputZeroStream> Service::rpcFuncCall(Message const* argument, char const* method) {
    auto const request = _call(argument, method);
    if (!request) {
        return nullptr;
    }
    auto result = parseRpcAnswer(request->body());
    // An answer that can't be parsed is treated like an exception from the server, so the scripts
    // hear the same event for both.
    if (!result || isServerException(result->bytes())) {
        reportServerError();
        return nullptr;
    }
    return result;
}

std::unique_ptr<http::SyncRequest> Service::_call(Message const* argument, char const* method) {
    auto const body = writeCall(_endpoint, argument, method);
    if (!body) {
        return nullptr;
    }
    // Scripts can run behind the dialog, and may destroy the service there.
    uint32_t const maxAttempts = _maxAttempts;
    std::string const path = _endpoint.path();

    auto request = std::make_unique<http::SyncRequest>(_endpoint, body->bytes());
    // Attempts count from 1, and the limit is tested only after a failure, so even a limit of 0
    // sends once. With a limit of 2 the second failure gives up before any dialog; with 3 the
    // third shows the dialog first and then gives up.
    for (uint32_t attempt = 1; !request->sendAndWait(); ++attempt) {
        if (request->outcome() != Outcome::Failed || isTerminationRequested()) {
            return nullptr;
        }
        if (attempt == dialogAttempt) {
            OVS_LOG_ERROR(serviceLogChannel) << "Failed to send request " << path << ":" << method;
            showConnectionLost();
            request->slowDown();
        }
        // Termination is asked about a second time because it may have been requested while the
        // dialog was up.
        if (attempt >= maxAttempts || isTerminationRequested()) {
            return nullptr;
        }
    }
    utils::identity();
    return request;
}

void Service::rpcFuncCallAsync(Message const* argument, char const* method, luax::Object const& callback) {
    if (auto const body = writeCall(_endpoint, argument, method)) {
        (new FuncDoneEvent(std::make_unique<http::AsyncRequest>(_endpoint, body->bytes()), callback))
            ->start();
    } else {
        // Only for the log, which tells of a result that is no object.
        constexpr bool logMismatch = true;
        luax::Function(callback).call(false, true).toUserObject(logMismatch);
    }
}

void Service::rpcProcCallAsync(Message const* argument, char const* method) {
    // When the body can't be written, the log line from `writeCall` is the only sign of it, as
    // there is neither a return value nor a callback.
    if (auto const body = writeCall(_endpoint, argument, method)) {
        (new ProcDoneEvent(std::make_unique<http::AsyncRequest>(_endpoint, body->bytes())))->start();
    }
}

} // namespace net::proto
