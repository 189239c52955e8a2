"""What the stand-in servers share: protobuf fields, frames and the command line. It shares no code with the game."""

import argparse
import socket
import socketserver
import struct
import sys
import threading


def varint(value):
    out = bytearray()
    while value >= 128:
        out.append(value % 128 + 128)
        value //= 128
    return bytes(out) + bytes([value])


def encode(fields):
    """A message from {field number: int, bytes or str}."""
    out = b""
    for number, value in fields.items():
        if isinstance(value, int):
            out += varint(number << 3) + varint(value % 2**64)
        else:
            value = value.encode() if isinstance(value, str) else value
            out += varint(number << 3 | 2) + varint(len(value)) + value
    return out


def decode(data):
    """{field number: int or bytes}, with the last value of a repeated field. Raises ValueError."""
    position = 0

    def take(count):
        nonlocal position
        position += count
        if position > len(data):
            raise ValueError("the message is cut short")
        return data[position - count : position]

    def number():
        value = shift = 0
        while True:
            byte = take(1)[0]
            value |= byte % 128 << shift
            shift += 7
            if byte < 128:
                return value

    readers = {0: number, 1: lambda: take(8), 2: lambda: take(number()), 5: lambda: take(4)}
    fields = {}
    while position < len(data):
        key = number()
        if key % 8 not in readers:
            raise ValueError("unknown wire type")
        fields[key >> 3] = readers[key % 8]()
    return fields


def frame(message):
    return struct.pack(">H", len(message)) + message


def wrapped(kind, payload):
    """The frame of a wrapper. `payload` is bytes, or fields for `encode`."""
    return frame(encode({1: kind, 2: payload if isinstance(payload, bytes) else encode(payload)}))


class FramedHandler(socketserver.StreamRequestHandler):
    """One client of a server that speaks wrappers. A subclass defines `on_message` and perhaps `on_close`."""

    def setup(self):
        super().setup()
        self.request.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
        self.write_lock = threading.Lock()

    def handle(self):
        try:
            while len(prefix := self.rfile.read(2)) == 2:
                wrapper = decode(self.rfile.read(struct.unpack(">H", prefix)[0]))
                self.on_message(wrapper[1].decode(), wrapper[2])
        except (OSError, ValueError, KeyError):
            pass  # A client that is gone, or talks nonsense, is just dropped.
        self.on_close()

    def send(self, kind, payload):
        self.write(wrapped(kind, payload))

    def write(self, data):
        """Any thread. A client that is gone misses it."""
        try:
            with self.write_lock:
                self.request.sendall(data)
        except OSError:
            pass

    def on_close(self):
        pass


class Server(socketserver.ThreadingTCPServer):
    allow_reuse_address = True
    daemon_threads = True

    def handle_error(self, request, client_address):
        """A client that hangs up is nothing to report."""
        if not isinstance(sys.exc_info()[1], ConnectionError):
            super().handle_error(request, client_address)


def options(description):
    parser = argparse.ArgumentParser(description=description, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("--host", default="127.0.0.1", help="the address to listen on (default: %(default)s)")
    parser.add_argument("--port", type=int, default=0, help="default: any free one")
    return parser


def serve(handler, arguments):
    """Prints the port, and serves until interrupted."""
    with Server((arguments.host, arguments.port), handler) as server:
        server.arguments = arguments
        print(server.server_address[1], flush=True)
        try:
            server.serve_forever()
        except KeyboardInterrupt:
            pass
