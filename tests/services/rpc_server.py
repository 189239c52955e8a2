"""The game server of the tests: the stand-in, with methods and downloads that misbehave."""

import collections
import pathlib
import socket
import time

import http_rpc
import wire

attempts = collections.Counter()


class Handler(http_rpc.Handler):
    def fail_first(self, count):
        attempts[self.path] += 1
        if attempts[self.path] > count:
            return b"attempt %d" % attempts[self.path]
        self.send_error(500)

    def rpc_failTwice(self, _):
        return self.fail_first(2)

    def rpc_failFourTimes(self, _):
        return self.fail_first(4)

    def rpc_failAlways(self, _):
        self.send_error(503)

    def rpc_count(self, _):
        return self.fail_first(0)

    def rpc_describe(self, argument):
        return f"{self.path} {argument if argument is None else argument.hex()}".encode()

    def rpc_almostException(self, _):
        return b"ServerException!"

    def rpc_unscrambled(self, _):
        self.wfile.write(self.answer(wire.encode({1: "id", 2: "in the clear"})))

    def rpc_otherMark(self, _):
        self.wfile.write(self.answer(wire.encode({1: "id", 2: self.scramble(b"seven"), 3: 7})))

    def rpc_noData(self, _):
        self.wfile.write(self.answer(wire.encode({1: "id"})))

    def rpc_garbage(self, _):
        self.wfile.write(self.answer(b"\xff" * 20))

    def rpc_empty(self, _):
        self.wfile.write(self.answer(b""))
        self.rfile.read()  # The game must not wait for us to close.

    def rpc_trickle(self, _):
        self.request.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
        for byte in self.answer(self.envelope(b"drop by drop")):
            self.wfile.write(bytes([byte]))
            time.sleep(0.001)

    def rpc_silent(self, _):
        """Makes the file that the path names, and says nothing until the game hangs up or the file is gone."""
        marker = pathlib.Path(self.path)
        marker.touch()
        while marker.exists():
            time.sleep(0.005)
        return b"at last"

    def download(self, name):
        if name == "endless":
            self.wfile.write(b"HTTP/1.0 200 OK\r\n\r\n")
            while True:
                self.wfile.write(bytes(1 << 20))
        elif name == "missing":
            self.send_error(404)
        else:
            self.wfile.write(self.answer(b"downloaded = [[%s]]" % self.path.encode()))


wire.serve(Handler, http_rpc.options(__doc__).parse_args())
