#include "net/core/drivers/tcp/SocketTcpClient.h"

#include "net/core/detail/TextAddress.h"
#include "ovs/Log.h"

#include <netinet/in.h>

namespace net::core::drivers {

LinkPtr SocketTcpClient::connect(char const* address) {
    detail::TextAddress const parts(address, _defaultPort);
    if (!parts.hasHost()) {
        return nullptr;
    }
    uint32_t const resolved = socketApi::resolve(parts.host(), &_isCancelled);
    if (resolved == socketApi::noAddress) {
        OVS_LOG_WARNING(logChannel) << "failed to determine ip address from: " << parts.host();
        return nullptr;
    }
    return parts.hasPort() ? connect(resolved, parts.port()) : nullptr;
}

LinkPtr SocketTcpClient::connect(uint32_t address, uint16_t port) {
    cstl::RefPtr<TcpLink> const link = claimLink();
    int const descriptor =
        link ? socketApi::socket(AF_INET, SOCK_STREAM, IPPROTO_TCP) : socketApi::invalidSocket;
    if (descriptor == socketApi::invalidSocket) {
        return nullptr;
    }
    if (!configureSocket(descriptor) ||
        !socketApi::connect(descriptor, {address, port == 0 ? _defaultPort : port}, &_isCancelled)) {
        socketApi::socketclose(descriptor);
        return nullptr;
    }
    link->open(descriptor);
    link->allowReading();
    return link;
}

uint32_t SocketTcpClient::getLocalAddress(LinkPtr const& link) {
    if (!link || &link->driver() != this || !link->isOpen()) {
        return ext::noAddress;
    }
    return socketApi::localAddress(static_cast<TcpLink&>(*link).descriptor()).address;
}

} // namespace net::core::drivers
