/*
 * Opens a TCP listener, broadcasts its port over UDP until a client connects, and then sends that
 * client the bytes it is given. All the set-up happens in the constructor, which blocks while it
 * waits. If a step before the wait fails, `_client` stays invalid and `write` drops its bytes. The
 * announcing socket is closed when the constructor ends, while the listener stays open until the
 * destructor.
 */
#include "tq/TcpServerPipe.h"

#include "crt/CommandLine.h"
#include "crt/Output.h"
#include "tq/Record.h"
#include "trace/PlatformInfo.h"

#include <poll.h>
#include <sys/socket.h>

namespace tq::transport {
namespace {

namespace socketApi = net::core::socketApi;
using crt::detail::output;
using socketApi::invalidSocket;

constexpr int announceIntervalMs = 1000;
constexpr size_t maxAnnouncementSize = 2048;

/// Leaves room for the announcement's other fields.
constexpr size_t maxPathLength = maxAnnouncementSize - 64;

// An iovec has no pointer to const, although sending only reads the bytes.
iovec toPart(cstl::Bytes bytes) {
    return {const_cast<std::byte*>(bytes.data()), bytes.size()};
}

void announce(int socket, uint16_t listeningPort, uint16_t announcePort) {
    char const* const argument = crt::getCommandLineArg(0);
    std::string_view const path = argument ? argument : "unknown executable";
    Fields packet;
    // Cuts the path after 2048 - 64 = 1984 characters.
    packet.bytes("tq-raw-srv").fixed(listeningPort).string(path.substr(0, maxPathLength));
    packet.string(getPlatformName()).string(getDeviceName()).string(getUserName());

    cstl::VectorFixArray<iovec, 16> parts;
    // The parts hold pointers and lengths, not copies, so `packet` has to live until the broadcast
    // is done.
    packet.forEachPiece([&](cstl::Bytes piece) { parts.push_back(toPart(piece)); });
    socketApi::broadcast(socket, parts, announcePort);
}

void closeIfOpen(int& socket) {
    if (socket != invalidSocket) {
        // The variable is reset before the socket is closed, so a second call does nothing.
        socketApi::socketclose(std::exchange(socket, invalidSocket));
    }
}

} // namespace

TcpServerPipe::TcpServerPipe(uint16_t firstPort, uint16_t announcePort) {
    if (!_networkModules) {
        output("tq.transport.netserver: failed to init network modules\n");
        return;
    }
    int announcer = socketApi::socket(AF_INET, SOCK_DGRAM, 0);
    if (announcer == invalidSocket) {
        output("tq.transport.netserver: failed to create udp announce socket\n");
        return;
    }
    socketApi::setBroadcast(announcer);
    if (uint16_t const port = _listen(firstPort)) {
        _awaitClient(announcer, port, announcePort);
    }
    closeIfOpen(announcer);
}

TcpServerPipe::~TcpServerPipe() {
    closeIfOpen(_client);
    closeIfOpen(_listener);
}

uint16_t TcpServerPipe::_listen(uint16_t firstPort) {
    _listener = socketApi::socket(AF_INET, SOCK_STREAM, 0);
    if (_listener == invalidSocket) {
        output("tq.transport.netserver: failed to create tcp listen socket\n");
        return 0;
    }
    // Wider than a port, so that it can reach 65536 and end the loop; 16 bits would wrap to 0 and
    // start over.
    uint32_t port = firstPort;
    while (port <= UINT16_MAX && !socketApi::bind(_listener, static_cast<uint16_t>(port))) {
        ++port;
    }
    if (port > UINT16_MAX || !socketApi::listen(_listener, /*maxQueue=*/0)) {
        output("tq.transport.netserver: no port to listen on\n");
        return 0;
    }
    // Asked of the socket, because binding to port 0 lets the system choose the number.
    return socketApi::localAddress(_listener).port;
}

void TcpServerPipe::_awaitClient(int announcer, uint16_t port, uint16_t announcePort) {
    output("tq.transport.netserver: waiting for tcp client on port %d\n", port);
    while (_client == invalidSocket) {
        announce(announcer, port, announcePort);
        // The timeout also paces the announcements: a second without a connection leads to the
        // next packet. If `accept` yields no socket, the loop goes on.
        if (pollfd waiting{_listener, POLLIN, 0}; poll(&waiting, 1, announceIntervalMs) > 0) {
            _client = socketApi::accept(_listener);
        }
    }
    char peer[32] = "";
    socketApi::peerName(_client, peer, sizeof(peer));
    output("tq.transport.netserver: client gained - %s\n", peer);
}

void TcpServerPipe::write(cstl::Bytes bytes) {
    iovec const part = toPart(bytes);
    // A failed send ends the connection for good, and later calls do nothing.
    if (_client != invalidSocket && !socketApi::send(_client, {&part, 1})) {
        closeIfOpen(_client);
    }
}

} // namespace tq::transport
