#!/usr/bin/env python3
"""Servers that can't be relied on. The game server fails some calls; the proxy makes each player his own opponent, and
soon hangs up on him."""

import itertools
import random
import socket
import threading

import duel_server
import http_rpc
import traffic_proxy

chance = random.Random(1)


class MoodyServer(duel_server.GameServer):
    # The third failed attempt of one call would end the game, so those that the game repeats are far apart.
    moods = itertools.cycle(["good"] * 4 + ["busy", "good", "garbage", "good", "good", "silent", "good"])

    def call(self, envelope):
        mood = next(self.moods)
        if mood == "good":
            super().call(envelope)
        elif mood == "busy":
            self.send_error(503)
        elif mood == "garbage":
            self.wfile.write(self.answer(b"\xff" * 8))


class Mirror(traffic_proxy.Player):
    def create(self, own, other):
        self.pair, self.opponent = (own, other), self
        if chance.random() < 0.8:
            self.send("connected", {1: own, 2: other})
        threading.Timer(chance.uniform(0, 1.5), self.hang_up).start()

    def hang_up(self):
        try:
            self.request.shutdown(socket.SHUT_RDWR)
        except OSError:
            pass  # The player was faster.


if __name__ == "__main__":
    duel_server.serve(MoodyServer, Mirror, http_rpc.options(__doc__).parse_args())
