#!/usr/bin/env python3
"""A stand-in for a game server: remote calls over HTTP, on any path, and downloads.

It has the methods "checkOnline" and "echo", and answers any other with "ServerException". For more, derive from
`Handler` and define `rpc_<method>(self, argument)`, which gives the result's bytes, or None when it has seen to the
answer itself. A request without a body is a download: its path, less the first component, names a file below --files.
"""

import http.server
import pathlib

import wire


class Handler(http.server.BaseHTTPRequestHandler):
    def do_POST(self):
        body = self.rfile.read(int(self.headers["Content-Length"]))
        try:
            if body:
                self.call(wire.decode(body))
            else:
                self.download(self.path.split("/", 2)[-1])
        except OSError:
            pass  # The game has hung up.

    def call(self, envelope):
        plain = self.scramble if envelope.get(3) else bytes
        self.method = plain(envelope[1]).decode()
        argument = plain(envelope[2]) if 2 in envelope else None
        result = getattr(self, "rpc_" + self.method, lambda _: b"ServerException")(argument)
        if result is not None:
            self.wfile.write(self.answer(self.envelope(result)))

    def download(self, name):
        root = self.server.arguments.files
        path = root and (root / name).resolve()
        if path and path.is_relative_to(root.resolve()) and path.is_file():
            self.wfile.write(self.answer(path.read_bytes()))
        else:
            self.send_error(404)

    def scramble(self, data):
        addend, modulus = self.server.arguments.addend, self.server.arguments.modulus
        return bytes(byte ^ (position + addend) % modulus % 256 for position, byte in enumerate(data))

    def envelope(self, result):
        return wire.encode({1: self.scramble(self.method.encode()), 2: self.scramble(result), 3: 1})

    @staticmethod
    def answer(body):
        return b"HTTP/1.0 200 OK\r\nContent-Length: %d\r\n\r\n" % len(body) + body

    def log_message(self, *_):
        pass

    def rpc_checkOnline(self, _):
        return b""

    def rpc_echo(self, argument):
        return argument or b""


def options(description=__doc__):
    parser = wire.options(description)
    parser.add_argument("--files", type=pathlib.Path, help="the folder of the downloads")
    parser.add_argument("--addend", type=int, default=73, help="the game's RpcScramblerAddend (default: %(default)s)")
    parser.add_argument("--modulus", type=int, default=251, help="its RpcScramblerModulus (default: %(default)s)")
    return parser


if __name__ == "__main__":
    wire.serve(Handler, options().parse_args())
