"""A traffic proxy, opponent and chat server that misbehaves. The client picks the scenario: by its own id in
"create", or by the id of a chat message."""

import random
import socket
import threading

import wire
from calls import Callee, text

call = Callee("sendLuaMessage", "loginCallback", "productCallback", "productFailedCallback", "purchaseCallback").call


def data(message):
    return wire.wrapped("senddata", {1: "foe", 2: message})


def say(value):
    return data(call(0, text(value)))


def noise():
    """Frames that are no wrappers, wrappers of nothing, and damaged calls."""
    chance = random.Random(1)
    frames = [wire.frame(b""), wire.frame(b"\xff" * 65535), wire.wrapped("Ping", b""), wire.wrapped("x" * 30000, b"")]
    for size in range(300):
        junk = chance.randbytes(size % 40)
        frames += [wire.frame(b"\x0f" + junk), data(junk), wire.wrapped("senddata", b"\x0f" + junk)]
    return b"".join(frames)


class Client(wire.FramedHandler):
    def on_message(self, kind, payload):
        if kind == "create":
            kind = wire.decode(payload)[1].decode()
            self.connected = wire.wrapped("connected", {1: "foe", 2: kind})
        elif kind == "senddata":
            fields = wire.decode(payload)
            is_exact = fields[1] == b"polite" and fields[2] in (call(0, text(b"x")), call(0, b"\0"))
            self.write(data(fields[2]) if is_exact else say(b"unexpected"))
        elif kind == "ping":
            self.write(say(b"ping " + payload.hex().encode()))
        getattr(self, "play_" + kind, lambda: None)()

    def hang_up(self, last_words=b""):
        self.write(last_words)
        self.request.shutdown(socket.SHUT_WR)

    def flood(self, frame):
        while True:
            self.request.sendall(frame * 100)

    def play_polite(self):
        self.write(self.connected + say(b"first"))

    def play_deaf(self):
        self.write(self.connected)
        threading.Event().wait()

    def play_repeat(self):
        self.write(self.connected + say(b"first") + self.connected + say(b"second"))

    def play_stutter(self):
        self.hang_up(self.connected * 1000 + say(b"still here"))

    def play_hangUp(self):
        self.hang_up()

    def play_refuse(self):
        self.write(wire.wrapped("error", {1: 2}) + self.connected)

    def play_laterError(self):
        self.write(self.connected + wire.wrapped("error", {1: 4}))

    def play_dismiss(self):
        self.write(self.connected + wire.wrapped("disconnect", {1: "foe", 2: "dismiss"}))

    def play_stranger(self):
        self.write(wire.wrapped("connected", {1: "stranger", 2: "other"}) + self.connected)

    def play_damaged(self):
        self.hang_up(wire.wrapped("connected", {1: "foe"}))

    def play_early(self):
        self.hang_up(say(b"too soon") + self.connected + say(b"in time"))

    def play_truncated(self):
        self.hang_up(self.connected + say(b"whole") + say(b"cut")[:-1])

    def play_forger(self):
        calls = [call(1, b"\1" + text(b"id") + text(b"name")), call(2, b"\x41" * 8), call(3, b"")]
        calls += [call(4, text(b"gems") + b"\1" + text(b"receipt")), call(5, text(b"no such method"))]
        calls += [call(0, text(b"no such object"), object_id=2), call(0, b"\1unterminated")]
        self.hang_up(self.connected + b"".join(map(data, calls)) + noise() + say(b"still here"))

    def play_garble(self):
        faults = [wire.frame(b"\xff"), wire.wrapped("x", b""), data(call(0, b"\1unterminated"))]
        self.hang_up(self.connected + b"".join(faults) * 1000 + say(b"still here"))

    def play_flood(self):
        self.write(self.connected)
        self.flood(say(b"x" * 1000))

    def play_chatNoise(self):
        self.hang_up(wire.frame(b"\xff") + noise() + wire.wrapped("last", b"words") + b"\0\5ab")

    def play_chatFarewell(self):
        self.hang_up(wire.wrapped("last", b"words"))

    def play_chatFlood(self):
        self.flood(wire.wrapped("x" * 1000, b"spam"))


wire.serve(Client, wire.options(__doc__).parse_args())
