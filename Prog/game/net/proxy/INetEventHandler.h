#pragma once

#include "net/core/Link.h"

namespace net::proxy {

/// Hears what becomes of a tunnel: on its reader thread, or on the thread whose call has ended it. The calls
/// come one at a time.
class INetEventHandler {
public:
    virtual ~INetEventHandler() = default;

    /// Keep `link` to keep the tunnel. The server may say this more than once.
    virtual void onConnected(core::LinkPtr const& link) = 0;
    /// `link` is null when the server was not even reached.
    virtual void onConnectFailed(core::LinkPtr const& link) = 0;
    virtual void onDisconnected(core::LinkPtr const& link) = 0;
    /// The server has closed the tunnel; one of the two above follows.
    virtual void onDisconnectedFromServer(core::LinkPtr const& link) = 0;
};

} // namespace net::proxy
