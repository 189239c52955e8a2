#!/usr/bin/env python3
"""A stand-in for the traffic proxy: it joins two games that name each other, and passes their messages on."""

import threading

import wire

NOT_LOGGED_IN, WRONG_ID, NOT_CONNECTED = 2, 3, 4


class Player(wire.FramedHandler):
    lock = threading.Lock()
    waiting = {}

    pair = None
    opponent = None

    def on_message(self, kind, payload):
        if kind == "create":
            fields = wire.decode(payload)
            self.create(fields[1], fields[2])
        elif kind == "senddata" and self.opponent:
            self.opponent.send(kind, payload)
        elif kind == "senddata":
            self.send("error", {1: NOT_CONNECTED if self.pair else NOT_LOGGED_IN})
        elif kind == "ping":
            self.send(kind, payload)

    def create(self, own, other):
        with self.lock:
            if self.pair or own == other or (own, other) in self.waiting:
                self.send("error", {1: WRONG_ID})
                return
            self.pair = (own, other)
            self.opponent = self.waiting.pop((other, own), None)
            if not self.opponent:
                self.waiting[self.pair] = self
                return
            self.opponent.opponent = self
            # Ours goes first: this thread is the one that passes our data on, so the opponent's is in time too.
            for player in (self, self.opponent):
                player.send("connected", {1: own, 2: other})

    def on_close(self):
        with self.lock:
            if self.waiting.get(self.pair) is self:
                del self.waiting[self.pair]
        if self.opponent:
            self.opponent.send("disconnect", {1: self.pair[0], 2: self.pair[1]})


if __name__ == "__main__":
    wire.serve(Player, wire.options(__doc__).parse_args())
