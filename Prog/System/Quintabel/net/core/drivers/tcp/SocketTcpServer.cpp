#include "net/core/drivers/tcp/SocketTcpServer.h"

#include "ovs/Log.h"

#include <netinet/in.h>

namespace net::core::drivers {

bool SocketTcpServer::startUp() {
    if (!SocketTcpBase::startUp()) {
        return false;
    }
    // Non-blocking even with a thread: a connection can vanish between the wait and the accept.
    _listener = socketApi::socket(AF_INET, SOCK_STREAM, IPPROTO_TCP);
    if (_listener == socketApi::invalidSocket || !socketApi::bind(_listener, _port) ||
        !socketApi::listen(_listener, maxQueue) || !socketApi::setNonBlocking(_listener, true)) {
        return false;
    }
    thread::ThreadParams const params = detail::NetworkModules::threadParams();
    if (isThreaded() && !(_listenWaker.ok() && _listenThread.start<&SocketTcpServer::_asyncListenStep>(
                                                   *this, "sock-listen", params))) {
        OVS_LOG_ERROR(logChannel) << "error creating async reading thread";
        return false;
    }
    return true;
}

void SocketTcpServer::shutDown() {
    _listenThread.stop([this] { _listenWaker.signal(); });
    if (_listener != socketApi::invalidSocket) {
        socketApi::socketclose(_listener);
    }
    SocketTcpBase::shutDown();
}

void SocketTcpServer::pollIncomingLinks() {
    if (isThreaded()) {
        return;
    }
    DriverPtr const self(this);
    // No more than were waiting, or peers that connect again and again could keep the caller here.
    for (int left = maxQueue; left > 0 && _acceptOne(); --left) {
    }
}

void SocketTcpServer::_asyncListenStep() {
    SocketPollVector sockets;
    sockets.pushBack(_listener, nullptr);
    SocketPollVector::Users ready;
    if (sockets.poll(pollMilliseconds, ready, &_listenWaker) > 0 && !_acceptOne()) {
        // Out of descriptors the connection stays pending, and trying again at once would only spin.
        constexpr uint32_t retryMilliseconds = 50;
        thread::sleep(retryMilliseconds);
    }
}

bool SocketTcpServer::_acceptOne() {
    int const descriptor = socketApi::accept(_listener);
    if (descriptor == socketApi::invalidSocket) {
        return false;
    }
    if (!offerIfListenedTo([&] { return _offer(descriptor); })) {
        socketApi::socketclose(descriptor);
    }
    return true;
}

bool SocketTcpServer::_offer(int descriptor) {
    LinkVisit const visit(configureSocket(descriptor) ? LinkPtr(claimLink()) : nullptr);
    if (!visit) {
        return false;
    }
    auto& link = static_cast<TcpLink&>(*visit.link());
    link.open(descriptor);
    if (offerIncomingLink(visit)) {
        link.allowReading();
    }
    return true;
}

} // namespace net::core::drivers
