"""File servers for the network drivers' tests: `file_servers.py http|tcp FOLDER MODE`.

Each prints its port and serves FOLDER until it is ended; the HTTP server notes every request in "requests.log".
MODE is "listing", "corrupt" (a listing that contains itself), "failing" (one that cannot be fetched) or "none".
A file whose name is that of a misbehaviour below is served in that way.
"""

import http.server
import socket
import socketserver
import struct
import sys
import urllib.parse
from pathlib import Path

import calls
import wire

FOLDER_SIZE = 0xFFFFFFFF
kind, root, mode = sys.argv[1], Path(sys.argv[2]), sys.argv[3]
paths = [root, *root.rglob("*")]  # A file's id is its index.


def listing(top, with_ids):
    """Nodes in section 0, names in section 1."""
    node_size = 20 if with_ids else 16
    order, nodes, names = [top], b"", b""
    for path in order:
        children = sorted(path.iterdir(), key=lambda child: child.name.encode()) if path.is_dir() else []
        fields = [1 << 24 | len(names), paths.index(path), FOLDER_SIZE if path.is_dir() else path.stat().st_size]
        fields += [1, node_size] if mode == "corrupt" else [len(children), len(order) * node_size]
        if not with_ids:
            del fields[1]
        nodes += struct.pack(f"<{len(fields)}I", *fields)
        names += path.name.encode() + b"\0"
        order += children
    return struct.pack("<II", 8, 8 + len(nodes)) + nodes + names


class HttpHandler(http.server.BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"
    disable_nagle_algorithm = True

    def log_message(self, *arguments):
        pass

    def contents(self):
        path, _, query = urllib.parse.unquote(self.path).partition("?")
        if path == "/cgi-bin/dir_cache.cgi":
            refused = mode == "none" or (mode == "failing" and self.command == "GET")
            return None if refused else listing(root / query.strip("/"), with_ids=False)
        file = root / path.lstrip("/")
        return file.read_bytes() if file.is_file() else None

    has_finished = False

    def do_GET(self):
        if self.has_finished:
            self.close_connection = True
            return
        wanted = self.headers.get("Range", "")
        with open(root / "requests.log", "a") as log:
            print(self.command, self.path, self.headers["Host"], wanted or "-", file=log)
        name = self.path.rpartition("/")[2]
        body, status = self.contents(), "200 OK"
        if body is None:
            body, status = b"no such file", "404 Not Found"
        elif wanted and name != "ignores-ranges":
            first, last = map(int, wanted.removeprefix("bytes=").split("-"))
            body, status = body[first : last + 1], "206 Partial Content"

        if self.command == "GET" and name in ("too-short", "odd-length"):
            body = body[:-1]
        extra = {"closes": "Connection: close\r\n", "long-head": f"X: {'x' * 2048}\r\n", "many-lines": "X: x\r\n" * 200}
        unit = " bytes" if name == "odd-length" else ""
        length = "" if name == "no-length" else f"Content-Length:  {len(body)}{unit}\r\n"
        version = "1.0" if name == "old-version" else "1.1"
        answer = f"HTTP/{version} {status}\r\n{length}{extra.get(name, '')}\r\n".encode()
        if self.command == "GET":
            answer += body[:-1] if name == "hangs-up" else body
            self.close_connection = name == "hangs-up"
        step = 1 if name == "trickles" else len(answer)
        for start in range(0, len(answer), step):
            self.wfile.write(answer[start : start + step])

        # The end of the connection shows only when it is used again.
        self.has_finished = name in ("old-version", "retires")

    do_HEAD = do_GET


class TcpHandler(socketserver.StreamRequestHandler):
    disable_nagle_algorithm = True

    def send(self, message):
        self.wfile.write(calls.frame(message))

    def send_data(self, offset, data, reference, length=None):
        self.send(struct.pack(">III", 0, offset, len(data) if length is None else length) + reference + data)

    def handle(self):
        if mode == "none":
            return
        self.send(listing(root, with_ids=True))
        while request := self.rfile.read(21):
            _, file_id, offset, size, chunk_size, reference = struct.unpack(">BIIII4s", request)
            name, data = paths[file_id].name, paths[file_id].read_bytes()[: offset + size]
            starts = list(range(offset, offset + size, chunk_size))
            if name == "noisy":
                junk = b"!" * size
                self.send(b"short")
                self.send_data(offset, junk, reference, length=size - 1)
                self.send_data(offset, junk, bytes(byte ^ 1 for byte in reference))
                self.send_data(offset + 1, junk, reference)
                self.send_data(offset - 1, junk, reference)
                starts = starts[:0:-1] * 2 + starts[:1]
            for start in starts[1:] if name == "hangs-up" else starts:
                self.send_data(start, data[start : start + chunk_size], reference)
            if name == "hangs-up":
                self.request.shutdown(socket.SHUT_RDWR)


wire.serve({"http": HttpHandler, "tcp": TcpHandler}[kind], wire.options(__doc__).parse_args([]))
