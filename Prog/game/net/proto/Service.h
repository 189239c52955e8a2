#pragma once

#include "game/net/http/Endpoint.h"

#include <memory>

namespace google::protobuf {
class MessageLite;
}
namespace luax {
class Object;
}

namespace net::http {
class SyncRequest;
}

namespace net::proto {

class BufferInputZeroStream;

/// Calls the remote methods of one game server, over HTTP. It keeps no connection, and may be destroyed while
/// calls are under way. UI thread only.
///
/// A call that doesn't get through is repeated at once. Its third failure shows the connection-lost dialog;
/// from then on it is slowed down, and once the application is ending it is given up. A server's error raises
/// the scripts' event "onServerReturnedError". An argument may be null; a null host, path or method fails the
/// call.
class Service {
public:
    using Message = google::protobuf::MessageLite;

    /// The failure, counted from 1, that shows the dialog.
    static constexpr uint32_t dialogAttempt = 3;

    /// `path` has no leading slash.
    Service(char const* host, uint32_t port, char const* path) : _endpoint(host, port, path) {}

    /// Makes the blocking calls give up sooner than after two million attempts.
    void setMaxAttempts(uint32_t count) { _maxAttempts = count; }

    /// Whether the server answers one attempt.
    bool checkOnline();

    // These block until all earlier requests, and then their own, are done.

    /// Whether the call was delivered and the answer is no error. An empty or unreadable one is none.
    bool rpcProcCall(Message const* argument, char const* method);
    /// The result's bytes; null after any failure.
    std::unique_ptr<BufferInputZeroStream> rpcFuncCall(Message const* argument, char const* method);

    // These return at once.

    /// A later frame calls `callback` with the result's stream and false, or with nil and true. A call that
    /// can't even be written gives it false and true, before this returns.
    void rpcFuncCallAsync(Message const* argument, char const* method, luax::Object const& callback);
    void rpcProcCallAsync(Message const* argument, char const* method);

private:
    /// The answered request, or null.
    std::unique_ptr<http::SyncRequest> _call(Message const* argument, char const* method);

    http::Endpoint _endpoint;
    uint32_t _maxAttempts = 2'000'000;
};

} // namespace net::proto
