#!/usr/bin/env python3
"""A stand-in for the chat server. A wrapper's id is the name of its message in chat.proto.

Login is answered with LoginResult, and the room hears a ChangeStatus when a member comes or goes. SendText and
ChangeStatus go to the whole room, the sender included; SendData goes to its receiver.
"""

import threading

import wire

PROTOCOL_VERSION = 1
OK, WRONG_VERSION = 1, 2
ONLINE, DISCONNECTED = 1, 3
NOT_LOGGED_IN, WRONG_ID = 1, 2


class Member(wire.FramedHandler):
    lock = threading.Lock()
    members = {}

    id = None
    room = None

    def on_message(self, kind, payload):
        if kind == "Login" and self.id is None:
            self.log_in(wire.decode(payload))
        elif self.id is None:
            self.send("Error", {1: NOT_LOGGED_IN})
        elif kind in ("SendText", "ChangeStatus"):
            self.tell_room(kind, payload)
        elif kind == "SendData" and (receiver := self.members.get(wire.decode(payload)[2])):
            receiver.send(kind, payload)
        else:
            self.send("Error", {1: WRONG_ID})

    def log_in(self, login):
        if login[1] != PROTOCOL_VERSION:
            self.send("LoginResult", {1: WRONG_VERSION})
            return
        with self.lock:
            self.id, self.room = login[2], login[4]
            self.members[self.id] = self
            self.send("LoginResult", {1: OK})
        self.tell_room("ChangeStatus", {1: ONLINE, 2: self.id})

    def tell_room(self, kind, payload):
        with self.lock:
            room = [member for member in self.members.values() if member.room == self.room]
        for member in room:
            member.send(kind, payload)

    def on_close(self):
        with self.lock:
            if self.members.get(self.id) is not self:
                return
            del self.members[self.id]
        self.tell_room("ChangeStatus", {1: DISCONNECTED, 2: self.id})


if __name__ == "__main__":
    wire.serve(Member, wire.options(__doc__).parse_args())
