/*
 * Adapts a server's virtual notifications to a `ServerListener`: each one is passed on unchanged,
 * in the thread that delivers it.
 */
#include "con/game/GameServer.h"

namespace con::game {
namespace {

class GameServer final : public SERVER {
public:
    GameServer(ServerListener& listener, uint16_t port)
        : SERVER({.flags = ConnectionInfo::Network | ConnectionInfo::HasPort, .port = port}),
          _listener(listener) {}

    // By the time the base destructor runs, these overrides are gone, so notifications have to end
    // here.
    ~GameServer() override { close(); }

private:
    void onClientConnected(ConnectionInfo const& client, int index) override {
        _listener.clientConnected(client, index);
    }
    void onReceive(cstl::Bytes message, int index) override { _listener.received(message, index); }
    void onClientDisconnected(int index) override { _listener.clientDisconnected(index); }

    ServerListener& _listener;
};

} // namespace

std::unique_ptr<SERVER> createGameServer(ServerListener& listener, uint16_t port) {
    auto server = std::make_unique<GameServer>(listener, port);
    // A server that isn't ready is destroyed on return, which also closes it.
    return server->isReady() ? std::move(server) : nullptr;
}

} // namespace con::game
