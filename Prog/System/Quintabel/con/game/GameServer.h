#pragma once

#include "con/Server.h"

#include <memory>

namespace con::game {

/// Hears a game server's notifications, on the network's threads.
class ServerListener {
public:
    virtual ~ServerListener() = default;
    virtual void clientConnected(ConnectionInfo const& client, int index) = 0;
    virtual void received(cstl::Bytes message, int index) = 0;
    virtual void clientDisconnected(int index) = 0;
};

/// Null when the port can't be had. The listener must outlive the server.
std::unique_ptr<SERVER> createGameServer(ServerListener& listener, uint16_t port);

} // namespace con::game
