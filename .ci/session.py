#!/usr/bin/env python3
"""Uses the real program as its users do: from the login to a filled order and an orderly end, and the login of each
other edition and language. Needs a display with a window manager:   .ci/session.py CLIENT"""

import json
import os
import pathlib
import socket
import subprocess
import sys
import tempfile
import time

PATIENCE = 120  # seconds for each step, also on a busy machine
SESSIONS = [  # lines of vel.ini, whether an order is sent, and the folder for temporary files
    ("Edition = broker", True, "/tmp"),
    ("Edition = broker2", False, "/missing"),
    ("Edition = quote", False, "/tmp"),
    ("Lang = 2", False, "/tmp"),
]


def xdotool(*arguments):
    return subprocess.run(["xdotool", *arguments], capture_output=True, text=True).stdout.strip()


def press(*keys):
    xdotool("key", "--delay", "100", *keys)


def active_window():
    return xdotool("getactivewindow", "getwindowname")


def wait_until(what, condition, retry=lambda: None, pause=3):
    """Repeats `retry` while the condition does not hold: a key can be lost while the program is busy."""
    end = time.monotonic() + PATIENCE
    while time.monotonic() < end:
        retry()
        next_try = time.monotonic() + pause
        while time.monotonic() < next_try:
            if condition():
                return
            time.sleep(0.1)
    sys.exit(f"{what}: not within {PATIENCE} s; the active window is {active_window()!r}")


class Client:
    def __init__(self, program, settings, temporary, folder):
        self.socket = folder / "embedded/control"
        (folder / "embedded").mkdir()
        (folder / "embedded/embedded.ini").write_text("Control = 1\nSeed = 1\n")
        (folder / "vel.ini").write_text(f"[App]\n{settings}\n")
        self.process = subprocess.Popen([program, "--data", str(folder)], env={**os.environ, "TMPDIR": temporary})

    def ask(self, command):
        """The answer of the embedded services; nothing while they are not there."""
        if self.process.poll() is not None:
            sys.exit(f"the client has ended with {self.process.returncode}")
        try:
            with socket.socket(socket.AF_UNIX) as connection:
                connection.settimeout(10)
                connection.connect(str(self.socket))
                connection.sendall(command.encode() + b"\n")
                answer = connection.makefile(encoding="utf-8").readline()
            return json.loads(answer.removeprefix("ok "))
        except (OSError, ValueError):
            return {}

    def log_in(self):
        # The login window alone has a title without the state of the lines.
        wait_until("login window", lambda: active_window() and "[" not in active_window())
        wait_until("login", lambda: self.ask("state").get("users"), lambda: press("Return"), pause=10)
        wait_until("first page", lambda: "[" in active_window())

    def buy(self):
        # The last menu, and from its end: quick trade, order bar, mini window
        open_window = lambda: press("Escape", "Escape", "alt+t", "Right", "Right", "Up", "Up", "Up", "Return")
        wait_until("order window", lambda: active_window() == "迷你下單", open_window, pause=10)
        xdotool("type", "--delay", "100", "2330")
        press("Return", "alt+b", "Return", "Up", "Up", "Up", "Up", "Return", "Return", "Return")
        wait_until("confirmation", lambda: active_window().startswith("交易確認"))
        press("alt+y")
        wait_until("filled order", lambda: any(
            order.get("filled") for account in self.ask("orders").values() for order in account["orders"]))

    def end(self):
        self.process.terminate()
        if code := self.process.wait(PATIENCE):
            sys.exit(f"the client ended with {code}")


def main():
    os.environ["LANG"] = "C.UTF-8"
    for settings, buys, temporary in SESSIONS:
        with tempfile.TemporaryDirectory() as folder:
            client = Client(sys.argv[1], settings, temporary, pathlib.Path(folder))
            try:
                client.log_in()
                if buys:
                    client.buy()
                client.end()
            finally:
                client.process.kill()
        print(f"{settings}: {'login, filled order' if buys else 'login'} and end", flush=True)


main()
