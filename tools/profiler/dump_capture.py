#!/usr/bin/env python3
"""Prints a profiler stream, one record a line: time, thread id, kind, fields. Fails on a malformed stream.
A `leave` has the scope's name or address and its duration for fields. Times are in microseconds.

    dump_capture.py FILE.tqraw
    dump_capture.py --wait [PORT]    waits for a game with -tq.pipe=ts to announce itself, and connects to it

With PORT 0 it listens for the announcement on a free port, and prints that first.
"""
import collections
import io
import socket
import sys

ANNOUNCE_PORT = 30303

# The name of each kind, and its fields: a byte, a word, a varint or a string.
KINDS = {1: ("enter", "w"), 2: ("leave", ""), 3: ("thread", "bs"), 4: ("thread-end", ""), 5: ("alloc", "wvwv"),
         6: ("realloc", "wvwvw"), 8: ("free", "wvw"), 9: ("sized-free", "wvwv"), 11: ("module", "bwss"),
         13: ("stop", "bw"), 17: ("enter-named", "s")}
POOL_EVENT = 10
POOL_KINDS = {0: ("pool-end", "v"), 1: ("pool", "vwwvss"), 2: ("wrapping-pool", "vwvss"),
              3: ("unbounded-pool", "vwwwss")}


class Reader(io.BytesIO):
    def take(self, count):
        data = self.read(count)
        assert len(data) == count, "the stream is cut short"
        return data

    def fixed(self, size):
        return int.from_bytes(self.take(size), "little")

    def varint(self, first_byte=None):
        byte = self.fixed(1) if first_byte is None else first_byte
        return byte if byte < 0x80 else byte - 0x80 + (self.varint() << 7)

    def string(self):
        return self.take(self.varint()).decode(errors="replace")

    def fields(self, layout):
        readers = {"b": lambda: self.fixed(1), "w": lambda: self.fixed(4), "v": self.varint, "s": self.string}
        return [readers[letter]() for letter in layout]


class LockedHeaders:
    """Variant 1: threads by how long ago they were introduced, and times from the previous record."""

    def __init__(self):
        self.introduced, self.time = [], 0

    def read(self, stream):
        reference = stream.fixed(1)
        if reference == 0:
            self.introduced.append(stream.fixed(4))
        self.time = (self.time + stream.varint()) % 2**64
        return self.time, self.introduced[-max(reference, 1)]


class RingHeaders:
    """Variant 2: threads by index, and times from the same thread's previous record."""

    def __init__(self):
        self.ids, self.times = {}, {}

    def read(self, stream):
        first_byte = stream.fixed(1)
        if first_byte == 0:
            thread_id, index = stream.fixed(4), stream.varint()
            self.ids[index] = thread_id
        else:
            index = stream.varint(first_byte)
        self.times[index] = (self.times.get(index, 0) + stream.varint()) % 2**64
        return self.times[index], self.ids[index]


def read_stream_header(stream):
    assert stream.take(8) == b"qzTQRAW\6", "not a profiler stream"
    device = stream.fields("sss")
    assert stream.take(2) == b"\4\4"
    ticks_per_second, start = stream.fixed(8), stream.fixed(8)
    variant, again = stream.fields("bb")
    assert variant == again
    print(start, 0, "stream", *device, ticks_per_second, variant, sep="\t")
    return {1: LockedHeaders, 2: RingHeaders}[variant]()


def dump(data):
    stream = Reader(data)
    headers = read_stream_header(stream)
    open_scopes = collections.defaultdict(list)
    while kind := stream.fixed(1):
        time, thread_id = headers.read(stream)
        payload = Reader(stream.take(stream.varint()))
        name, layout = POOL_KINDS[payload.fixed(1)] if kind == POOL_EVENT else KINDS[kind]
        fields = payload.fields(layout)
        if name in ("enter", "enter-named"):
            open_scopes[thread_id].append((fields[0], time))
        elif name == "leave" and open_scopes[thread_id]:
            scope, start = open_scopes[thread_id].pop()
            fields = [scope, time - start]
        sys.stdout.write("\t".join(map(str, [time, thread_id, name, *fields])) + "\n")
        assert payload.read() == b"", "a record is longer than its fields"
    assert stream.read() == b"\0", "the end marker is missing"


def receive_from_game(announce_port):
    with socket.socket(socket.AF_INET, socket.SOCK_DGRAM) as listener:
        listener.bind(("", announce_port))
        if announce_port == 0:
            print(listener.getsockname()[1], flush=True)
        packet, (host, _) = listener.recvfrom(65536)
    announcement = Reader(packet)
    assert len(packet) <= 2048 and announcement.take(10) == b"tq-raw-srv"
    port = announcement.fixed(2)
    print(0, 0, "announced", *announcement.fields("ssss"), sep="\t")
    with socket.create_connection((host, port)) as link:
        return link.makefile("rb").read()


if __name__ == "__main__":
    if sys.argv[1] == "--wait":
        dump(receive_from_game(int(sys.argv[2]) if sys.argv[2:] else ANNOUNCE_PORT))
    else:
        with open(sys.argv[1], "rb") as capture:
            dump(capture.read())
