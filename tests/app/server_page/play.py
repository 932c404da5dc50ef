#!/usr/bin/env python3
"""Lets the game, whose path is the argument, play on two servers that were written from docs/server.md."""

import shutil
import subprocess
import sys
import tempfile
from pathlib import Path

from frame_server import FrameServer
from game_server import GameServer

HERE = Path(__file__).parent
REPOSITORY = HERE.parents[2]
CONTENT, PAGE = REPOSITORY / "content", REPOSITORY / "docs/server.md"

SHOWN = """\
logged in as 5001 on 3
pushed mail;news;\tThank you\t{"fair":{"days":3},"title":"Market"}
bag 2
refused 32011
bag 2
"""


def run(game, folder, options, expected, server):
    """Whether the game has printed that and the server has found no fault."""
    command = ["timeout", "200", game, "--data", f"{folder}/data", *options.split()]
    played = subprocess.run(command, capture_output=True, text=True)
    print(played.stdout, server.story, server.faults)
    if played.returncode == 0 and played.stdout == expected and not server.faults:
        return True
    print(played.stderr[-20000:])
    return False


def play_session(game, folder):
    """The login, a command, a push, a lost header and a reconnect."""
    content = Path(folder, "content")
    shutil.copytree(CONTENT, content)
    shutil.copy(HERE / "Home.lua", content / "resources/Lua/Home.lua")
    server = GameServer(PAGE, content / "secrets.json")
    is_good = run(game, folder, f"--no-window --server 127.0.0.1:{server.port} --content {content}", SHOWN, server)
    # How often these two come depends on how long everything takes.
    by_themselves = "operate_log", "heart_beat"
    story = [[command for command in commands if command not in by_themselves] for commands in server.story]
    return (
        is_good
        and story == [["init", "login_get", "buy", "forget", "bag", "leave"], ["bag"]]
        and "heart_beat" in server.story[0]
    )


def play_fight(game, folder):
    """A room of the fight game, in which the player loses the connection once."""
    server = FrameServer(PAGE, frame_seconds=0.004, frames_until_break=100)
    script = Path(folder, "Fight.lua")
    script.write_text((HERE / "Fight.lua").read_text().replace("PORT", str(server.port)))
    options = f"--offline --step 0.063 --content {CONTENT} --script {script}"
    is_good = run(game, folder, options, "won\n", server)
    return is_good and list(dict.fromkeys(message[0] for message in server.story)) == [16, 17, 18, 19, 10, 23]


def main(game):
    is_good = True
    for play in play_session, play_fight:
        with tempfile.TemporaryDirectory() as folder:
            if not play(game, folder):
                print(play.__name__ + " failed")
                is_good = False
    return 0 if is_good else 1


if __name__ == "__main__":
    sys.exit(main(sys.argv[1]))
