"""The far end of the network tests: an independent speaker of our wire formats.

The first argument names a scenario. Each prints its port, and exits with 0 when it saw what it expected.
"""

import random
import select
import socket
import struct
import sys
import zlib

from calls import Callee, frame, text

MESSAGES = [b"", b"hello", b"x" * 127, b"y" * 128, bytes(range(256)) * 40, b""]
SAY, MIX = 0, 2
call = Callee("say", "ping", "mix", "keep", "bump", "blob").call


def bound(kind):
    endpoint = socket.socket(socket.AF_INET, kind)
    endpoint.bind(("127.0.0.1", 0))
    endpoint.settimeout(120)
    return endpoint


def accept():
    listener = bound(socket.SOCK_STREAM)
    listener.listen()
    print(listener.getsockname()[1])
    connection = listener.accept()[0]
    connection.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
    return connection


def send(connection, data, chunk_size):
    for start in range(0, len(data), chunk_size):
        connection.sendall(data[start : start + chunk_size])


def expect(connection, data):
    received = connection.makefile("rb").read(len(data))
    assert received == data, received[:100]


def messages(chunk_size):
    """Speaks first, expects its messages back, and hangs up in the middle of another."""
    connection = accept()
    stream = b"".join(map(frame, MESSAGES))
    send(connection, stream, int(chunk_size))
    expect(connection, stream)
    connection.sendall(frame(b"never completed")[:-1])


def calls(chunk_size):
    """Expects two calls and makes them itself, with every truncation of each before it."""
    connection = accept()
    good = [call(SAY, text("hi")), call(MIX, struct.pack(">?BHiI", True, 200, 40000, -5, 4000000000))]
    expect(connection, b"".join(map(frame, good)))
    stream = b"".join(frame(message[:size]) for message in good for size in range(len(message) + 1))
    send(connection, stream, int(chunk_size))


def reset():
    """Aborts the connection while the other side is sending."""
    connection = accept()
    connection.recv(1000)
    connection.setsockopt(socket.SOL_SOCKET, socket.SO_LINGER, struct.pack("ii", 1, 0))


def datagrams(tag):
    """Expects "ping" under checksum and signature, and hides its "pong" among spoilt datagrams."""

    def packet(payload, name=tag.encode()):
        signed = struct.pack(">I", zlib.crc32(name)) + payload
        return struct.pack(">I", zlib.crc32(signed)) + signed

    endpoint = bound(socket.SOCK_DGRAM)
    print(endpoint.getsockname()[1])
    data, sender = endpoint.recvfrom(100)
    assert data == packet(b"ping"), data
    for reply in [b"", b"abc", bytes(4), packet(b"torn")[:-1], packet(b"foreign", b"other"), packet(b"pong")]:
        endpoint.sendto(reply, sender)


def relay(server_port):
    """Passes datagrams between a client and a server, dropping, doubling and delaying them."""
    endpoint = bound(socket.SOCK_DGRAM)
    print(endpoint.getsockname()[1])
    chance = random.Random(1)
    server, client, delayed = ("127.0.0.1", int(server_port)), None, []
    while sys.stdin not in select.select([endpoint, sys.stdin], [], [])[0]:
        data, sender = endpoint.recvfrom(65536)
        client = client if sender == server else sender
        delayed += [(data, client if sender == server else server)] * chance.choice([0, 1, 1, 2])
        while len(delayed) > 5:
            endpoint.sendto(*delayed.pop(chance.randrange(len(delayed))))


globals()[sys.argv[1]](*sys.argv[2:])
