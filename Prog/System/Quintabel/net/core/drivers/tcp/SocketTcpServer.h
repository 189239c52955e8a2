#pragma once

#include "net/core/detail/GenericIncomingLinksSource.h"
#include "net/core/drivers/tcp/SocketTcpBase.h"

namespace net::core::drivers {

/// Accepts TCP connections and offers them as links. Those that nobody keeps, or that find no free link, are
/// closed.
class SocketTcpServer final : public SocketTcpBase,
                              public detail::GenericIncomingLinksSource,
                              public ext::LinksEmittingDriver {
public:
    SocketTcpServer(bool threaded, uint32_t linkCount, uint16_t port, TcpOptions const& options,
                    mem::PoolPtr const& pool)
        : SocketTcpBase(threaded, linkCount, options, pool),
          GenericIncomingLinksSource(threaded ? 0 : 1),
          _port(port) {}

    ext::LinksEmittingDriver* asLinksEmittingDriver() override { return this; }
    IncomingLinksSource* getIncomingLinksSource() override { return this; }
    uint16_t getLocalPort() override { return socketApi::localAddress(_listener).port; }
    void pollIncomingLinks() override;

private:
    static constexpr int maxQueue = 16;

    bool startUp() override;
    void shutDown() override;

    void _asyncListenStep();

    /// False when no connection could be taken from the system.
    bool _acceptOne();

    /// True when a link has taken the socket over, whether or not anybody kept that.
    bool _offer(int descriptor);

    uint16_t const _port;
    int _listener = socketApi::invalidSocket;
    PollWaker _listenWaker;
    detail::DriverThread _listenThread;
};

} // namespace net::core::drivers
