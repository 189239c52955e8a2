#pragma once

#include "game/net/proxy/INetEventHandler.h"
#include "game/net/proxy/Link.h"
#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::proxy {

/// Opens one tunnel through the traffic proxy. A tunnel that is still waiting keeps its driver alive, so the
/// owner calls `close` before it lets go.
class Driver final : public core::detail::WrappingBaseWithLinks<Link> {
public:
    Driver(core::DriverPtr const& lower, INetEventHandler* handler, mem::PoolPtr const& pool);

    /// Blocks while TCP connects. The outcome goes to the handler, possibly before this returns. A null text
    /// fails.
    void createTunnel(char const* address, char const* myId, char const* otherId);

    /// Ends a tunnel that is still waiting for the server. Once this has returned the handler hears nothing
    /// more, and none of its calls is running.
    void close();

    void send(core::SendTargetList* targets, core::PacketChain const& packet) override;

    /// Always null: a tunnel needs its players.
    core::LinkPtr connect(char const*) override { return nullptr; }
    core::LinkPtr connect(uint32_t, uint16_t) override { return nullptr; }

private:
    friend class Link;

    using Event = void (INetEventHandler::*)(core::LinkPtr const&);

    void _report(Event event, core::LinkPtr const& link);
    /// Also ends the wait for the server.
    void _settle(Event event, core::LinkPtr const& link);

    /// Held during the handler's calls.
    thread::CriticalSection _lock;
    INetEventHandler* _handler;
    core::LinkPtr _pendingLink;
};

/// `lower` keeps message boundaries, and `handler` lives until `close`. Null without memory or `lower`.
cstl::RefPtr<Driver> createDriver(core::DriverPtr const& lower, INetEventHandler* handler);

} // namespace net::proxy
