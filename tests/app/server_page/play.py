#!/usr/bin/env python3
"""Lets the game, whose path is the argument, play on the server that was written from docs/server.md."""

import shutil
import subprocess
import sys
import tempfile
from pathlib import Path

from server import GameServer

HERE = Path(__file__).parent
REPOSITORY = HERE.parents[2]

SHOWN = """\
logged in as 5001 on 3
pushed mail;news; Thank you
bag 2
refused 32011
bag 2
"""


def main(game):
    with tempfile.TemporaryDirectory() as folder:
        content = Path(folder, "content")
        shutil.copytree(REPOSITORY / "content", content)
        shutil.copy(HERE / "Home.lua", content / "resources/Lua/Home.lua")
        server = GameServer(REPOSITORY / "docs/server.md", content / "secrets.json")
        options = f"--no-window --server 127.0.0.1:{server.port} --content {content} --data {folder}/data"
        played = subprocess.run([game, *options.split()], capture_output=True, text=True, timeout=300)
    # How often these two come depends on how long everything takes.
    by_themselves = "operate_log", "heart_beat"
    story = [[command for command in commands if command not in by_themselves] for commands in server.story]
    print(played.stdout, server.story, server.faults)
    is_good = (
        played.returncode == 0
        and played.stdout == SHOWN
        and story == [["init", "login_get", "buy", "forget", "bag", "leave"], ["bag"]]
        and "heart_beat" in server.story[0]
        and not server.faults
    )
    if not is_good:
        print(played.stderr[-20000:])
    return 0 if is_good else 1


if __name__ == "__main__":
    sys.exit(main(sys.argv[1]))
