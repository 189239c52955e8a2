"""The other end of the data model's synchronisation, for SyncTest.cpp. Fails unless it gets the expected calls."""
import socket
import struct
import sys
import zlib

from calls import Callee, frame, text

ADD, CHANGE, DELETE, VALUE = range(4)
call = Callee("signal_AddSub", "signal_Change", "signal_Delete", "signal_Value").call


def add(parent, name, kind):
    return call(ADD, text(parent) + text(name) + struct.pack(">I", zlib.crc32(b"model::" + kind.encode())))


def change(path):
    return call(CHANGE, text(path))


def delete(path):
    return call(DELETE, text(path))


def value(encoded):
    return call(VALUE, bytes([len(encoded)]) + encoded)


def integer(number):
    return value(struct.pack(">i", number))


def framed(packets):
    return b"".join(map(frame, packets))


def send(link, *packets):
    link.sendall(framed(packets))


def expect(link, *packets):
    wanted = framed(packets)
    received = link.recv(len(wanted), socket.MSG_WAITALL)
    assert received == wanted, (received, wanted)


MALFORMED = [
    b"",
    change(".n")[:7],
    call(CHANGE, b"\1.n"),
    call(CHANGE, text(".n"), object_id=2),
    call(4, text(".n")),
    integer(9),
    change(".n"), value(b"\0\0"),
    change(".n"), call(VALUE, b"\x7f\0\0\0\x09"), change(None), integer(9),
    delete(""),
    add(".none", "x", "IntNode"), integer(9),
]


def run_client(port):
    with socket.create_connection(("127.0.0.1", port)) as link:
        expect(link, add("", "n", "IntNode"), integer(3), add("", "g", "GroupNode"))
        expect(link, add(".g", "t", "CharNode"), value(text("")))
        send(link, *MALFORMED, change(".g.t"), value(text("from the peer")))
        # The server's word is the last one, for a client that has meanwhile been sent another value.
        expect(link, change(".g.t"), value(text("from the peer")))
        with socket.create_connection(("127.0.0.1", port)) as second:
            assert second.recv(1) == b""
        expect(link, change(".n"), integer(5), add("", None, "BoolNode"), value(b"\0"))
        send(link, delete(".g"))
        expect(link, delete(".g.t"))

    sys.stdin.readline()
    with socket.create_connection(("127.0.0.1", port)) as link:
        expect(link, add("", "n", "IntNode"), integer(5), add("", None, "BoolNode"), value(b"\0"))
        send(link, change("[0]"), integer(-1))


def run_server():
    with socket.create_server(("127.0.0.1", 0)) as listener:
        print(listener.getsockname()[1], flush=True)
        for number in (7, 17):
            link, _ = listener.accept()
            send(link, add("", None, "IntNode"), integer(number), add("", "n", "IntNode"), integer(number))
            expect(link, change(".n"), integer(number + 1))
            link.close()


if sys.argv[1] == "client":
    run_client(int(sys.argv[2]))
else:
    run_server()
