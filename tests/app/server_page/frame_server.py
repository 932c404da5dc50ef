"""A frame server with one room, for a player and a robot, that was written from docs/server.md alone. It reads the
fields of the game's messages from that page."""

import re
import struct
import time
from pathlib import Path

from server import Server

MOVE, SKILL, START, FRAMES, LOADED, OPEN, JOIN, SELECT, READY, RETURN, TURN = 1, 2, 6, 7, 10, 16, 17, 18, 19, 23, 25
LOADING, CANCEL = 9, 5
PASSED_ON = MOVE, SKILL, CANCEL, LOADING, TURN
HERO = 1
ROOM, MAP, SEED = 77, 1, 1
FRAMES_IN_MESSAGE = 8
CODES = {"u8": "B", "u16": "H", "i32": "i", "u32": "I", "i64": "q", "f32": "f", "bool": "?"}


def read_layouts(page):
    """The fields of the messages from the game, by the messages' ids."""
    table = page.split("| id | from the game | from the server |\n")[1].split("\n\n")[0]
    rows = re.findall(r"^\| (\d+) [^|]*\| ([^|]*) \|", table, re.MULTILINE)
    kinds = {int(id): re.findall(r"(\w+) \w+(?:,|`)", fields) for id, fields in rows}
    return {id: "<" + "".join(CODES[kind] for kind in fields) for id, fields in kinds.items()}


class FrameServer(Server):
    def __init__(self, page, frame_seconds, frames_until_break):
        self.layouts = read_layouts(Path(page).read_text())
        self.frame_seconds = frame_seconds
        self.frames_until_break = frames_until_break  # from the begin of control until the connection ends once
        self.breaks_at = None
        self.knows_address = False  # from which the player returns
        self.player = self.hero = 0
        self.frames, self.commands = [], []
        self.sent = None  # the last frame that the player has, once the fight has begun
        self.due = 0
        super().__init__()  # the story is that of the messages that aren't passed on

    def talk(self, connection):
        self.connection, self.sent = connection, None
        received = b""
        while True:
            pause = None if self.sent is None else max(self.due - time.monotonic(), 0.0001)
            self.connection.settimeout(pause)
            try:
                piece = self.connection.recv(65536)
                if not piece:
                    return
                received += piece
            except TimeoutError:
                pass
            self.connection.settimeout(None)
            while len(received) >= 2 and len(received) >= 2 + int.from_bytes(received[:2], "little"):
                length, root, id = struct.unpack("<HHH", received[:6])
                if root != 19:
                    raise ValueError(f"root {root}")
                self.take(id, received[6 : 2 + length])
                received = received[2 + length :]
            if self.sent is None or time.monotonic() < self.due:
                continue
            self.add_frame()
            if len(self.frames) == self.breaks_at:
                return
            self.send_frames()

    def take(self, id, body):
        fields = struct.unpack(self.layouts[id], body)
        if id in PASSED_ON:
            if fields[:2] == (HERO, self.player):
                self.commands.append(struct.pack("<H", id) + body)
            return
        self.story.append((id, *fields))
        if id == OPEN:
            self.send(OPEN, struct.pack("<i", ROOM))
        elif id == JOIN:
            self.player = fields[1]
            self.send(JOIN, struct.pack("<iq", ROOM, self.player))
        elif id == SELECT:
            self.hero = fields[1]
        elif id == READY:
            self.send(START, self.start())
            self.sent, self.due = 0, time.monotonic()
        elif id == LOADED and not self.breaks_at:  # it may come again after the break
            self.commands.append(struct.pack("<H", LOADED))
            self.breaks_at = len(self.frames) + self.frames_until_break
        elif id == RETURN:
            if not self.knows_address:  # nor does the game server, until it has heard the player from there
                self.knows_address = True
                raise EOFError
            self.sent, self.due = fields[1], time.monotonic()

    def start(self):
        def entry(id, hero, is_robot, name):
            return struct.pack("<qii?H32s", id, hero, 0, is_robot, 1, name)

        players = entry(self.player, self.hero, False, b"Anna"), entry(self.player + 1, 2, True, b"Robot")
        return struct.pack("<iiiiBHii", ROOM, MAP, SEED, 1, 1, 4, 0, len(players)) + b"".join(players)

    def add_frame(self):
        self.due += self.frame_seconds
        self.frames.append(self.commands[:255])
        del self.commands[:255]

    def send_frames(self):
        while self.sent < len(self.frames):
            some = self.frames[self.sent : self.sent + FRAMES_IN_MESSAGE]
            body = struct.pack("<H", len(some))
            for commands in some:
                self.sent += 1
                body += struct.pack("<HB", self.sent, len(commands)) + b"".join(commands)
            self.send(FRAMES, body)

    def send(self, id, body):
        self.connection.sendall(struct.pack("<HHH", 4 + len(body), 19, id) + body)
