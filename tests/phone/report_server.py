"""A crash report server, which prints each report as one line."""

import time

import http_rpc
import wire


class Handler(http_rpc.Handler):
    def rpc_sendBugReport(self, argument):
        report = wire.decode(argument)
        is_recent = abs(report.pop(1) - time.time()) < 600
        fields = " ".join(f"{number}={text.decode().splitlines()[0]}" for number, text in sorted(report.items()))
        print(self.path, "recent" if is_recent else "stale", fields, flush=True)
        return b""


wire.serve(Handler, http_rpc.options(__doc__).parse_args())
