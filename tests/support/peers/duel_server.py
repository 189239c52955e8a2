#!/usr/bin/env python3
"""All that the sample needs for a duel of two: a game server to log in to, and a traffic proxy for those who have.

"login" takes playerstorage.loginArgs, believes its playerId, and gives loginData. "getServers" gives a
matchmaking.ServerList with the address of the proxy, which listens on a free port beside the game server.
"""

import threading

import http_rpc
import traffic_proxy
import wire

logged_in = set()


class GameServer(http_rpc.Handler):
    def rpc_login(self, argument):
        player_id = wire.decode(argument or b"").get(2)
        if not player_id:
            return b"ServerException"
        logged_in.add(player_id)
        return wire.encode({1: wire.encode({1: player_id, 2: player_id})})

    def rpc_getServers(self, _):
        # The address by which this client has reached us is one that it can reach.
        address = "%s:%d" % (self.request.getsockname()[0], self.server.arguments.proxy_port)
        return wire.encode({1: wire.encode({1: "proxy", 2: address})})


class Player(traffic_proxy.Player):
    def create(self, own, other):
        if own in logged_in:
            super().create(own, other)
        else:
            self.send("error", {1: traffic_proxy.NOT_LOGGED_IN})


def serve(game_server, player, arguments):
    """Prints the game server's port, and serves until interrupted."""
    proxy = wire.Server((arguments.host, 0), player)
    arguments.proxy_port = proxy.server_address[1]
    threading.Thread(target=proxy.serve_forever, daemon=True).start()
    wire.serve(game_server, arguments)


if __name__ == "__main__":
    serve(GameServer, Player, http_rpc.options(__doc__).parse_args())
