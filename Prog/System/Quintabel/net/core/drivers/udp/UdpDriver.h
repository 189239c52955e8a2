#pragma once

#include "net/core/detail/DriverThread.h"
#include "net/core/detail/GenericIncomingLinksSource.h"
#include "net/core/detail/LinkTable.h"
#include "net/core/detail/NetworkModules.h"
#include "net/core/drivers/PosixUdp.h"
#include "net/core/drivers/SocketPollVector.h"
#include "net/core/drivers/udp/UdpLink.h"

namespace net::core::drivers {

/// The driver behind createPosixUdp.
class PosixUdp final : public Driver,
                       public detail::GenericIncomingLinksSource,
                       public ext::BroadcastDriver,
                       public ext::IPv4Driver,
                       public ext::StringAddressableDriver,
                       public ext::LinksEmittingDriver {
public:
    PosixUdp(bool threaded, uint32_t linkCount, uint16_t localPort, uint16_t defaultRemotePort,
             mem::PoolPtr const& pool);

    /// One thread at a time; a second caller returns at once.
    void update() override;
    void send(SendTargetList* targets, PacketChain const& packet) override;

    ext::BroadcastDriver* asBroadcastDriver() override { return this; }
    ext::StringAddressableDriver* asStringAddressableDriver() override { return this; }
    ext::IPv4Driver* asIPv4Driver() override { return this; }
    ext::LinksEmittingDriver* asLinksEmittingDriver() override { return this; }

    LinkPtr createBroadcastLink() override { return connect(socketApi::broadcastAddress(), 0); }
    LinkPtr connect(char const* address) override;
    LinkPtr connect(uint32_t address, uint16_t port) override;
    uint32_t getLocalAddress(LinkPtr const&) override { return socketApi::localAddress(_socket).address; }

    IncomingLinksSource* getIncomingLinksSource() override { return this; }
    uint16_t getLocalPort() override { return socketApi::localAddress(_socket).port; }

    /// New links turn up with their first datagram, in update().
    void pollIncomingLinks() override {}

private:
    bool startUp() override;
    void shutDown() override;

    bool _isThreaded() const { return (capabilities() & kCapNeedsUpdate) == 0; }
    bool _openSocket();
    LinkPtr _openLink(socketApi::Endpoint peer);

    void _asyncReadingStep();

    /// False when no datagram was waiting.
    bool _receiveOne();
    void _dispatch(cstl::Bytes datagram, socketApi::Endpoint sender);

    crt::ComponentUse<detail::NetworkModules> _networkModules;
    detail::LinkTable<UdpLink> _links;
    uint16_t const _localPort;
    uint16_t const _defaultRemotePort;
    int _socket = socketApi::invalidSocket;
    std::atomic<bool> _isUpdating = false;
    PollWaker _waker;
    detail::DriverThread _reader;
    std::byte _receiveBuffer[maxDatagramSize];
};

} // namespace net::core::drivers
