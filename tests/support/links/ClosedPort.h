#pragma once

#include "net/core/socketApi.h"

#include <netinet/in.h>

namespace support {

/// A TCP port that is taken, so nobody else can get it, and refuses every connection.
class ClosedPort {
public:
    ClosedPort() { net::core::socketApi::bind(_socket, 0); }
    ClosedPort(ClosedPort const&) = delete;
    ~ClosedPort() { net::core::socketApi::socketclose(_socket); }

    uint16_t number() const { return net::core::socketApi::localAddress(_socket).port; }
    int socket() const { return _socket; }

private:
    int const _socket = net::core::socketApi::socket(AF_INET, SOCK_STREAM, IPPROTO_TCP);
};

} // namespace support
