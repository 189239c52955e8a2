#pragma once

#include "game/net/http/AsyncRequest.h"

namespace net::http {

/// A request whose sender waits for it. It goes through the send queue like any other.
class SyncRequest {
public:
    SyncRequest(Endpoint endpoint, cstl::Bytes body) : _request(std::move(endpoint), body) {}

    /// Waits for the queue to run empty, and then for one attempt. True when that was answered. Both waits
    /// end soon after the application's end has been asked for.
    bool sendAndWait();

    void slowDown() { _request.slowDown(); }

    AsyncRequest::Outcome outcome() const { return _request.outcome(); }
    cstl::Bytes body() const { return _request.body(); }

private:
    AsyncRequest _request;
};

} // namespace net::http
