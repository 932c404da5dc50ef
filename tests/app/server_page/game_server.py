"""A game server that was written from docs/server.md alone. It reads the message definitions from that page, so a
mistake in them shows in the test."""

import hashlib
import json
import re
import struct
import time
import zlib
from pathlib import Path

from server import Server

HEARTBEAT, COMMAND, START, PUSH = 2001, 2003, 2005, 2008
WANTS_HEADER = 32011


def read_definitions(page):
    """The fields of each message by their numbers: {"ClientRequest": {1: ("uint32", "seq", False), ...}, ...}."""
    text = page.split("```proto\n")[1].split("```")[0]
    return {
        name: {
            int(number): (kind, field, rule == "repeated")
            for rule, kind, field, number in re.findall(r"(\w+) (\w+) (\w+) = (\d+);", body)
        }
        for name, body in re.findall(r"message (\w+) \{(.*?)\}", text, re.DOTALL)
    }


class Messages:
    """Protocol Buffers from and to dictionaries."""

    def __init__(self, definitions):
        self.definitions = definitions

    def read(self, name, data):
        fields = self.definitions[name]
        message = {field: [] for _, field, is_list in fields.values() if is_list}
        at = 0

        def varint():
            nonlocal at
            value = shift = 0
            while True:
                byte = data[at]
                at += 1
                value |= (byte & 127) << shift
                shift += 7
                if byte < 128:
                    return value

        while at < len(data):
            tag = varint()
            kind, field, is_list = fields[tag >> 3]
            value = varint()
            if tag & 7 == 2:
                value, at = data[at : at + value], at + value
                if kind == "string":
                    value = value.decode()
                elif kind != "bytes":
                    value = self.read(kind, value)
            if is_list:
                message[field].append(value)
            else:
                message[field] = value
        return message

    def write(self, name, message):
        data = b""
        for number, (kind, field, is_list) in self.definitions[name].items():
            if field not in message:
                continue
            for value in message[field] if is_list else [message[field]]:
                if isinstance(value, int):
                    data += varint_of(number << 3) + varint_of(value)
                    continue
                if isinstance(value, dict):
                    value = self.write(kind, value)
                elif isinstance(value, str):
                    value = value.encode()
                data += varint_of(number << 3 | 2) + varint_of(len(value)) + value
        return data


def binary_json(value):
    """For texts, small integers and objects of them."""
    if isinstance(value, str):
        return struct.pack("<BI", 13, len(value.encode())) + value.encode()
    if isinstance(value, int):
        return struct.pack("<Bi", 4, value)
    members = (binary_json(part) for member in value.items() for part in member)
    return struct.pack("<Bi", 15, len(value)) + b"".join(members)


def varint_of(value):
    value &= (1 << 64) - 1
    data = b""
    while value > 127:
        data += bytes([value & 127 | 128])
        value >>= 7
    return data + bytes([value])


def rc4(key, data):
    order = list(range(256))
    other = 0
    for place in range(256):
        other = (other + order[place] + key[place % len(key)]) & 255
        order[place], order[other] = order[other], order[place]
    place = other = 0
    result = bytearray()
    for byte in data:
        place = (place + 1) & 255
        other = (other + order[place]) & 255
        order[place], order[other] = order[other], order[place]
        result.append(byte ^ order[(order[place] + order[other]) & 255])
    return bytes(result)


def check(is_true, fault):
    if not is_true:
        raise ValueError(fault)


def read_exactly(connection, count):
    data = b""
    while len(data) < count:
        piece = connection.recv(count - len(data))
        if not piece:
            raise EOFError
        data += piece
    return data


class KnownObject:
    """A JSON object that travels whole or as a difference."""

    def __init__(self):
        self.members, self.version = None, 0

    def take(self, text, is_difference, version):
        """False when the difference doesn't fit."""
        if not is_difference:
            self.members, self.version = json.loads(text), version
            return True
        if self.members is None or version != self.version + (text != ""):
            return False
        self.members.update(json.loads(text or "{}"))
        self.version = version
        return True


class Session:
    """What the server knows of a player on a device."""

    def __init__(self, uid, did, login_time):
        self.uid, self.did, self.login_time = uid, did, login_time
        self.header = KnownObject()
        self.bag = {}


class GameServer(Server):
    SERVER, FIRST_USER = 3, 5001

    def __init__(self, page, secrets):
        self.messages = Messages(read_definitions(Path(page).read_text()))
        ciphers = json.loads(Path(secrets).read_text())["ciphers"]
        self.key, self.checksum_start = ciphers["staticFiles"].encode(), int(ciphers["packetChecksum"])
        self.sessions = {}
        self.packets = 0
        super().__init__()  # the story has a list of commands for each connection

    def talk(self, connection):
        commands = []
        self.story.append(commands)
        while self.answer(connection, self.read_request(connection), commands):
            pass

    # ---- Packets ----

    def read_request(self, connection):
        head = read_exactly(connection, 4)
        (length,) = struct.unpack(">i", head)
        check(43 <= length <= 1 << 20, "length")
        packet = head + read_exactly(connection, length - 4)
        tag, zero, random, checksum, zero2, rest, inner_tag, version = struct.unpack(">4sB4sIBI4sB", packet[4:27])
        check((tag, zero, zero2, inner_tag, version) == (b"SOSO", 0, 0, b"Mavo", 1), "tags")
        check(rest == length - 22, "inner length")
        counted = packet[4:9] + random[::-1]
        check(checksum == ~zlib.crc32(counted, ~self.checksum_start & 0xFFFFFFFF) & 0xFFFFFFFF, "checksum")
        plain = rc4(self.key, packet[27:])
        check(hashlib.md5(plain[16:]).digest() == plain[:16], "digest")
        return self.messages.read("ClientRequest", plain[16:])

    def send(self, connection, *answers):
        body = b""
        for answer in answers:
            message = self.messages.write("ClientResponse", answer)
            is_compressed = len(message) > 1000
            if is_compressed:
                message = zlib.compress(message)
            body += struct.pack(">BI", is_compressed, len(message)) + message
        connection.sendall(struct.pack(">I13x", 17 + len(body)) + body)

    def response(self, kind, tables=(), **fields):
        self.packets += 1
        named = [{"table_name": name, "dom_data": data, "data_type": 0} for name, data in tables]
        return {
            "service_type": kind,
            "packet_seq": self.packets,
            "game_time_us": time.time_ns() // 1000,
            "server_key": "page",
            "server_seq": 1,
            "table_dom_data": named,
            **fields,
        }

    # ---- Commands ----

    def answer(self, connection, request, commands):
        """False when the connection ends."""
        (data,) = request["request_list"]
        command, kind = data["cmd"], data["service_type"]
        parameters = json.loads(data["request"])["param"]
        commands.append(command)
        if command == "init":
            check((request["uid"], kind) == (0, START), "init")
            session = Session(self.FIRST_USER + len(self.sessions), request["did"], time.time_ns() // 1_000_000)
            self.sessions[session.did, session.login_time] = session
        else:
            session = self.sessions[request["did"], request["login_time"]]
            is_first_heartbeat = command == "heart_beat" and request["uid"] == 0
            check(request["uid"] == session.uid or is_first_heartbeat, "the player of the session")

        answer = self.response(kind + 1, seq=request["seq"], ret_code=0)
        answer.update(uid=session.uid, sid=self.SERVER, login_time=session.login_time)
        header = (request["common_header" + rest] for rest in ("", "_inc_flag", "_version"))
        if not session.header.take(*header):
            self.send(connection, {**answer, "ret_code": WANTS_HEADER})
            return True
        if command != "init":
            check(session.header.members["uid"] == request["uid"], "the header's player")

        handler = getattr(self, "on_" + command, None)
        check(handler, "unknown command " + command)
        return handler(connection, session, answer, parameters)

    def on_init(self, connection, session, answer, parameters):
        check("account_key" in parameters, "the account")
        self.send(connection, answer)
        return True

    def on_heart_beat(self, connection, session, answer, parameters):
        self.send(connection, answer)
        return True

    on_login_get = on_operate_log = on_heart_beat

    def with_bag(self, session, answer):
        bag = json.dumps({"items": session.bag, "text": "a long text " * 200})
        return {**answer, **self.response(answer["service_type"], [("bag", bag)])}

    def on_buy(self, connection, session, answer, parameters):
        """The answer has the new bag, and a mail comes as a push in the same packet."""
        session.bag[parameters["item"]] = session.bag.get(parameters["item"], 0) + parameters["count"]
        mail, news = json.dumps({"subject": "Thank you"}), binary_json({"fair": {"days": 3}, "title": "Market"})
        push = self.response(PUSH, [("mail", mail), ("news", news)])
        self.send(connection, self.with_bag(session, answer), push)
        return True

    def on_forget(self, connection, session, answer, parameters):
        """The server loses the common header, so the next difference doesn't fit."""
        session.header = KnownObject()
        return self.on_heart_beat(connection, session, answer, parameters)

    def on_leave(self, connection, session, answer, parameters):
        self.send(connection, answer)
        return False

    def on_bag(self, connection, session, answer, parameters):
        self.send(connection, self.with_bag(session, answer))
        return True
