"""The engine's calls over a link, and its framing of them, for test peers. It shares no code with the engine."""

import struct
import zlib

import wire


def frame(message):
    return wire.varint(len(message)) + message


def text(value):
    """A text argument, from bytes, str or None."""
    if value is None:
        return b"\0"
    return b"\1" + (value.encode() if isinstance(value, str) else value) + b"\0"


class Callee:
    """An object on the other side of a link, known by the names of its methods, in their order."""

    def __init__(self, *names):
        self.hashes = [zlib.crc32(name.encode()) for name in names]
        self.signature = 0
        for index, word in enumerate(self.hashes):
            self.signature ^= (word << index | word >> 32 - index) % 2**32

    def call(self, index, arguments=b"", object_id=1):
        """The message of a call with checks. An index beyond the last method borrows another's hash."""
        header = wire.varint(object_id) + struct.pack(">I", self.signature) + wire.varint(index)
        return header + struct.pack(">I", self.hashes[index % len(self.hashes)]) + arguments
