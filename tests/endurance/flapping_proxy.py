"""A traffic proxy that can't be relied on. It makes each player his own opponent, and soon hangs up on him."""

import random
import socket
import threading

import traffic_proxy
import wire

chance = random.Random(1)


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
    wire.serve(Mirror, wire.options(__doc__).parse_args())
