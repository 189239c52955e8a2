#include "net/core/drivers/udp/UdpDriver.h"

#include "net/core/detail/TextAddress.h"
#include "ovs/Log.h"

#include <cerrno>
#include <netinet/in.h>

namespace net::core::drivers {
namespace {

constexpr char const* logChannel = "net::core::drivers::PosixUdp";
constexpr uint32_t socketBufferSize = 16384;
/// The socket's buffer holds fewer, since the system counts its own part of each.
constexpr size_t maxWaitingDatagrams = 64;
constexpr int pollMilliseconds = 1000;

/// The value of `pollingRequired` that says: poll by calling update().
constexpr uint32_t pollThroughUpdate = 2;

bool fail(char const* reason) {
    OVS_LOG_ERROR(logChannel) << reason;
    return false;
}

bool failWithErrno(char const* reason) {
    int const error = errno;
    OVS_LOG_ERROR(logChannel) << reason << error;
    return false;
}

} // namespace

PosixUdp::PosixUdp(bool threaded, uint32_t linkCount, uint16_t localPort, uint16_t defaultRemotePort,
                   mem::PoolPtr const& pool)
    : Driver(kCapBoundaries | (threaded ? 0 : kCapNeedsUpdate), pool),
      GenericIncomingLinksSource(threaded ? 0 : pollThroughUpdate),
      _links(*this, linkCount),
      _localPort(localPort),
      _defaultRemotePort(defaultRemotePort) {}

bool PosixUdp::startUp() {
    if (!_networkModules) {
        return fail("failed to init network modules");
    }
    if (!_links.isAllocated() || !_openSocket()) {
        return false;
    }
    if (!_isThreaded()) {
        return true;
    }
    thread::ThreadParams const params = detail::NetworkModules::threadParams();
    return (_waker.ok() && _reader.start<&PosixUdp::_asyncReadingStep>(*this, "sock-read", params)) ||
           fail("error creating async reading thread");
}

bool PosixUdp::_openSocket() {
    _socket = socketApi::socket(AF_INET, SOCK_DGRAM, IPPROTO_UDP);
    if (_socket == socketApi::invalidSocket) {
        return failWithErrno("error at socket(): ");
    }
    if (!socketApi::setReceiveBuffer(_socket, socketBufferSize)) {
        return failWithErrno("error at socketSetupRcvBufferSize: ");
    }
    if (!socketApi::setSendBuffer(_socket, socketBufferSize)) {
        return failWithErrno("error at socketSetupSndBufferSize: ");
    }
    if (!socketApi::setBroadcast(_socket)) {
        return failWithErrno("error at socketSetupBroadcast: ");
    }
    if (!_isThreaded() && !socketApi::setNonBlocking(_socket, true)) {
        return failWithErrno("error at isocketSetupNonBlocking: ");
    }
    return socketApi::bind(_socket, _localPort) || failWithErrno("error at bind(): ");
}

void PosixUdp::shutDown() {
    _reader.stop([this] { _waker.signal(); });
    if (_socket != socketApi::invalidSocket) {
        socketApi::socketclose(_socket);
    }
}

LinkPtr PosixUdp::connect(char const* address) {
    detail::TextAddress const parts(address, _defaultRemotePort);
    std::optional<uint32_t> const host = parts.hasPort() ? socketApi::lookUp(parts.host()) : std::nullopt;
    return host ? connect(*host, parts.port()) : nullptr;
}

LinkPtr PosixUdp::connect(uint32_t address, uint16_t port) {
    port = port == 0 ? _defaultRemotePort : port;
    return port == 0 ? nullptr : _openLink({address, port});
}

LinkPtr PosixUdp::_openLink(socketApi::Endpoint peer) {
    cstl::RefPtr<UdpLink> link = _links.claim();
    if (link) {
        link->open(peer);
    }
    return link;
}

void PosixUdp::send(SendTargetList* targets, PacketChain const& packet) {
    socketApi::GatherList const datagram(packet);
    for (SendTargetList* target = targets; target && datagram.ok(); target = target->next) {
        auto const& link = static_cast<UdpLink&>(*target->link);
        if (link.isOpen() && !socketApi::sendTo(_socket, datagram.parts(), link.peer())) {
            int const error = errno;
            OVS_LOG_REPORT(logChannel) << "error while trying to send data " << error;
        }
    }
}

void PosixUdp::update() {
    if (_isThreaded() || _isUpdating.exchange(true)) {
        return;
    }
    DriverPtr const self(this);
    // No more than were waiting, or peers that go on sending could keep the caller here.
    for (size_t left = maxWaitingDatagrams; left > 0 && _receiveOne(); --left) {
    }
    _isUpdating = false;
}

void PosixUdp::_asyncReadingStep() {
    SocketPollVector sockets;
    sockets.pushBack(_socket, nullptr);
    SocketPollVector::Users ready;
    int const result = sockets.poll(pollMilliseconds, ready, &_waker);
    if (result > 0) {
        _receiveOne();
    } else if (result < 0) {
        int const error = errno;
        OVS_LOG_ERROR(logChannel) << "select returned: " << result << " errcode: " << error;
    }
}

bool PosixUdp::_receiveOne() {
    socketApi::Endpoint sender;
    std::optional<size_t> const size = socketApi::receiveFrom(_socket, _receiveBuffer, sender);
    if (size && *size <= maxDatagramSize) {
        _dispatch({_receiveBuffer, *size}, sender);
    }
    return size.has_value();
}

void PosixUdp::_dispatch(cstl::Bytes datagram, socketApi::Endpoint sender) {
    for (UdpLink& link : _links) {
        if (LinkVisit const visit{link}; visit && link.isOpen() && link.peer() == sender) {
            link.deliverPackets(datagram);
            return;
        }
    }
    std::optional<LinkVisit> visit;
    bool const isAccepted = offerIfListenedTo([&] {
        if (!visit.emplace(_openLink(sender)) || !offerIncomingLink(*visit)) {
            visit.reset();
        }
        return visit.has_value();
    });
    if (isAccepted) {
        static_cast<UdpLink&>(*visit->link()).deliverPackets(datagram);
    }
}

} // namespace net::core::drivers
