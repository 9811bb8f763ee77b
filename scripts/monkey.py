#!/usr/bin/env python3
"""Random keys and clicks on the real program, on a screen of its own, while it trades on a fast market with faults.

    scripts/monkey.py build/sanitize/bin/pelmkorvan --seed 7 --minutes 60 --folder /tmp/monkey-7

Starts the program again when it has ended or hangs. The folder keeps what each run said (client-N.log), every action
(actions.log) and a picture a minute. Ends with 1 if there was a crash, a hang or a sanitizer's report. The same seed
gives the same actions. Started by root, all of it runs as nobody, for file dialogs can delete."""

import argparse
import heapq  # Counter loads it when first used, which nobody may not
import json
import os
import pathlib
import pwd
import random
import re
import signal
import socket
import subprocess
import sys
import time
from collections import Counter

WIDTH, HEIGHT = 1920, 1080
MOST_SECONDS_ASLEEP, MOST_SECONDS_BUSY = 90, 300  # of the main thread at a stretch; a sanitized one is slow
ACTIONS_AWAY = 25  # from the pages, in dialogs and other windows
REPORT = re.compile(r"ERROR: \w+Sanitizer|WARNING: ThreadSanitizer|runtime error:|terminate called|Assertion")

SYMBOLS = ["2330", "2317", "2454", "0050", "TXF", "TXO", "2330.TW", "0005", "AAPL", "TSE", "FITX", "6488"]
STOCKS = ["2330", "2317", "2454", "2308", "2881", "1504"]
KEYS = {
    6: ["Return", "Up", "Down", "Left", "Right", "Tab", "space"],
    3: ["Escape", "Prior", "Next", "Home", "End", "Delete", "shift+Tab", "KP_Add", "KP_Subtract", "KP_Divide"],
    2: [f"F{n}" for n in range(1, 13)] + [f"alt+{n}" for n in range(1, 10)],
    1: [f"ctrl+{letter}" for letter in "abcdefghijklmnoprstuvwxyz"]
       + [f"alt+{letter}" for letter in "abcdefghijklmnopqrstuvwxyz"]
       + ["Insert", "BackSpace", "shift+F10", "ctrl+Tab", "ctrl+F5", "KP_Multiply", "shift+Down", "ctrl+End"],
}
FAULTS = ["line off", "line silent", "halt 2330.TW 1", "halt 2330.TW 0", "price 2330.TW 900 5000", "price 2317.TW 200 9",
          "alert 2330.TW", "signal 2317.TW", "news 測試 <b>&\"", "notice 測試", "config", "delay data 800", "delay data 0",
          "speed 20", "speed 1", "speed 5", "duplicate", "order drop 1", "order lose 1", "delay order 3000", "delay order 0"]


def xdotool(*arguments):
    return subprocess.run(["xdotool", *map(str, arguments)], capture_output=True, text=True, timeout=60).stdout.strip()


def keys_of(text):
    return [{".": "period", "-": "minus"}.get(letter, letter) for letter in text]


class Screen:
    def __init__(self, folder):
        read_end, write_end = os.pipe()
        quiet = {"stdout": subprocess.DEVNULL, "stderr": subprocess.DEVNULL}
        self.server = subprocess.Popen(["Xvfb", "-displayfd", str(write_end), "-screen", "0", f"{WIDTH}x{HEIGHT}x24",
                                        "-dpi", "96", "-ac", "-nolisten", "tcp"], pass_fds=[write_end], **quiet)
        os.environ["DISPLAY"] = ":" + os.read(read_end, 16).decode().strip()
        # Of its keys only one closes windows; nothing changes the desktop or ends the manager.
        settings = pathlib.Path("/etc/xdg/openbox/rc.xml").read_text()
        settings = re.sub('<context name="(Root|Desktop)">.*?</context>', "", settings, flags=re.S)
        settings = re.sub("<keyboard>.*?</keyboard>", '<keyboard><keybind key="A-F4"><action name="Close"/></keybind></keyboard>',
                          settings, flags=re.S)
        (folder / "openbox.xml").write_text(settings)
        self.manager = subprocess.Popen(["openbox", "--config-file", folder / "openbox.xml"], **quiet)
        self.folder = folder

    def save(self, name):
        subprocess.run(["import", "-window", "root", str(self.folder / name)], capture_output=True, timeout=60)

    def close(self):
        self.manager.kill()
        self.server.kill()


class Client:
    count = 0

    def __init__(self, program, folder):
        Client.count += 1
        self.log = folder / f"client-{Client.count}.log"
        self.data = folder / "data"
        (self.data / "embedded").mkdir(parents=True, exist_ok=True)
        self.data.chmod(0o700)
        (self.data / "embedded/embedded.ini").write_text("Control = 1\nSeed = 1\nTradesPerSecond = 200\nSpeed = 3\n")
        # What the client hands to the desktop goes nowhere.
        tools = folder / "bin"
        tools.mkdir(exist_ok=True)
        for name in ["xdg-open", "xdg-email"]:
            (tools / name).write_text("#!/bin/sh\n")
            (tools / name).chmod(0o755)
        environment = os.environ | {"LANG": "C.UTF-8", "HOME": str(self.data), "PATH": f"{tools}:{os.environ['PATH']}",
                                    "XDG_RUNTIME_DIR": str(self.data)}
        # The web engine frees some of its own objects with the wrong size.
        environment.setdefault("ASAN_OPTIONS", "detect_leaks=0:new_delete_type_mismatch=0:handle_abort=1")
        self.process = subprocess.Popen([program, "--data", str(self.data)], env=environment, cwd=self.data,
                                        stdout=self.log.open("w"), stderr=subprocess.STDOUT)
        self.busy = self.idle = self.ticks = 0
        self.seen = time.monotonic()

    def ask(self, command):
        """The answer of the embedded services; nothing while they are not there."""
        try:
            with socket.socket(socket.AF_UNIX) as connection:
                connection.settimeout(10)
                connection.connect(str(self.data / "embedded/control"))
                connection.sendall(command.encode() + b"\n")
                return connection.makefile(encoding="utf-8").readline().strip()
        except OSError:
            return ""

    def count_orders(self):
        try:
            accounts = json.loads(self.ask("orders").removeprefix("ok "))
            return sum(len(account["orders"]) for account in accounts.values())
        except (ValueError, TypeError, KeyError, AttributeError):
            return -1

    def is_logged_in(self):
        try:
            return bool(json.loads(self.ask("state").removeprefix("ok ")).get("users"))
        except ValueError:
            return False

    def hangs(self):
        """A main thread that sleeps for ever, or never sleeps."""
        try:
            fields = pathlib.Path(f"/proc/{self.process.pid}/task/{self.process.pid}/stat").read_text().rpartition(")")[2].split()
        except OSError:
            return False
        now, ticks = time.monotonic(), int(fields[11]) + int(fields[12])
        passed = now - self.seen
        if passed < 2 or passed > 30:
            self.seen, self.ticks = (now, ticks) if passed > 30 else (self.seen, self.ticks)
            return False
        self.idle = self.idle + passed if ticks == self.ticks else 0
        self.busy = self.busy + passed if fields[0] == "R" else 0
        self.seen, self.ticks = now, ticks
        return self.idle > MOST_SECONDS_ASLEEP or self.busy > MOST_SECONDS_BUSY

    def memory(self):
        try:
            return int(re.search(r"VmRSS:\s+(\d+)", pathlib.Path(f"/proc/{self.process.pid}/status").read_text())[1]) >> 10
        except (OSError, TypeError):
            return 0


class Monkey:
    def __init__(self, seed, folder):
        self.random = random.Random(seed)
        self.actions = (folder / "actions.log").open("a")
        self.window, self.away, self.places = "", 0, Counter()

    def do(self, *action):
        xdotool(*action)
        print(time.strftime("%H:%M:%S"), *action, file=self.actions, flush=True)

    def point(self):
        """Mostly in the active window, for dialogs are small."""
        left, top, width, height = 0, 0, WIDTH, HEIGHT
        geometry = dict(re.findall(r"^(\w+)=(-?\d+)$", xdotool("getactivewindow", "getwindowgeometry", "--shell"), re.M))
        x, y, anywhere = self.random.random(), self.random.random(), self.random.random() < 0.15
        if geometry and not anywhere:
            left, top, width, height = (int(geometry[name]) for name in ["X", "Y", "WIDTH", "HEIGHT"])
        return min(max(int(left + x * width), 0), WIDTH - 1), min(max(int(top + y * height), 0), HEIGHT - 1)

    def click(self):
        button = self.random.choices([1, 3, 4, 5, 2], [70, 15, 6, 6, 3])[0]
        times = self.random.choices([1, 2], [75, 25])[0]
        return ["mousemove", *self.point(), "sleep", 0.02, "click", "--repeat", times, "--delay", 40, button]

    def drag(self):
        return ["mousemove", *self.point(), "sleep", 0.02, "mousedown", 1, "sleep", 0.02, "mousemove", *self.point(),
                "sleep", 0.02, "mousemove", *self.point(), "sleep", 0.02, "mouseup", 1]

    def press(self):
        group = KEYS[self.random.choices(list(KEYS), list(KEYS))[0]]
        return ["key", "--delay", 30, *self.random.choices(group, k=self.random.randint(1, 4))]

    def enter_symbol(self):
        return ["key", "--delay", 30, "Escape", *keys_of(self.random.choice(SYMBOLS)), "Return"]

    def enter_number(self):
        number = self.random.choice(["0", "1", "2", "99", "-1", "0.5", "580", "1e9", "99999999999"])
        return ["key", "--delay", 30, *keys_of(number)]

    def order(self):
        """Opens the mini order window, mostly fills it in as it wants to be, and confirms."""
        symbol = self.random.choice(SYMBOLS if self.random.random() < 0.2 else STOCKS)
        self.do("key", "--delay", 80, "Escape", "Escape", "alt+s", "Right", "Right", "Up", "Up", "Up", "Return", "sleep", 1)
        self.do("key", "--delay", 80, *keys_of(symbol), "Return", "sleep", 0.5, "key", self.random.choice(["alt+b", "alt+s"]))
        form = xdotool("getactivewindow")
        for _ in range(5):  # from field to field, until it shows the order again: there Return is "no"
            self.do("key", "Return", "sleep", 0.5)
            if xdotool("getactivewindow") != form:
                break
        return ["key", "alt+s"]

    def choose_menu(self):
        down, right = self.random.randint(1, 25), self.random.randint(0, 12)
        return ["key", "--delay", 20, "Escape", "alt+f", *["Right"] * right, *["Down"] * down, "Return"]

    def act(self, client):
        kinds = [self.click, self.drag, self.press, self.enter_symbol, self.enter_number, self.order, self.choose_menu,
                 None]
        kind = self.random.choices(kinds, [50, 8, 18, 5, 3, 6, 8, 2])[0]
        if kind:
            self.do(*kind())
            return
        fault = self.random.choice(FAULTS)
        client.ask(fault)
        if fault.startswith("line"):
            time.sleep(2)
            client.ask("line on")
        print(time.strftime("%H:%M:%S"), "do", fault, file=self.actions, flush=True)

    def return_to_page(self):
        """From a window that has had its share of actions, and when all are minimized."""
        self.window = xdotool("getactivewindow", "getwindowname")
        self.places[self.window[:24]] += 1
        self.away = 0 if "[" in self.window else self.away + 1
        if self.window and self.away > ACTIONS_AWAY:
            xdotool("key", "Escape", *(["alt+F4"] if self.away > ACTIONS_AWAY + 5 else []))
            if self.away > ACTIONS_AWAY + 10:
                xdotool("mousemove", *self.point(), "click", 1, "key", "Return")
        if self.away > 2 and not self.window or self.away > ACTIONS_AWAY:
            for window in xdotool("search", "--name", r"\[.*\]").split():
                xdotool("windowactivate", window)


def log_in(client, end):
    """The login window alone has a title without the state of the lines; it comes filled in."""
    while time.monotonic() < end and client.process.poll() is None:
        if client.is_logged_in():
            return
        xdotool("key", "Return")
        time.sleep(3)


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("client", type=pathlib.Path)
    parser.add_argument("--seed", type=int, default=1)
    parser.add_argument("--minutes", type=float, default=10)
    parser.add_argument("--folder", type=pathlib.Path, required=True)
    options = parser.parse_args()
    folder = options.folder.resolve()
    folder.mkdir(parents=True, exist_ok=True)
    if os.geteuid() == 0:
        nobody = pwd.getpwnam("nobody")
        subprocess.run(["chown", "-R", f"{nobody.pw_uid}:{nobody.pw_gid}", folder], check=True)
        os.setgroups([])
        os.setgid(nobody.pw_gid)
        os.setuid(nobody.pw_uid)

    signal.signal(signal.SIGTERM, lambda *_: sys.exit(2))  # with the end of client and screen
    screen, monkey, faults, client = Screen(folder), Monkey(options.seed, folder), 0, None
    end = time.monotonic() + options.minutes * 60
    minute = time.monotonic() + 60
    actions = 0

    def tell(text):
        print(time.strftime("%H:%M:%S"), text, flush=True)

    try:
        while time.monotonic() < end:
            if client is None:
                client = Client(options.client.resolve(), folder)
                log_in(client, min(end, time.monotonic() + 180))
            monkey.act(client)
            monkey.return_to_page()
            actions += 1
            if client.hangs():
                faults += 1
                screen.save(f"hang-{Client.count}.png")
                tell(f"HANG in client {Client.count}: {client.log}")
                client.process.send_signal(signal.SIGABRT)  # the sanitizer says where
                client.process.wait(120)
            if (code := client.process.poll()) is not None:
                bad = code != 0 or REPORT.search(client.log.read_text(errors="replace"))
                faults += bool(bad)
                tell(f"client {Client.count} ended with {code} after {actions} actions" + (f": see {client.log}" if bad else ""))
                client = None
            elif time.monotonic() > minute:
                minute = time.monotonic() + 60
                screen.save(time.strftime("%H%M.png"))
                tell(f"{actions} actions, {client.count_orders()} orders, {client.memory()} MB, "
                     f"at {monkey.window!r}; {monkey.places.most_common(6)}")
                monkey.places.clear()
                if not client.is_logged_in():  # a random one seldom finds the way back
                    client.process.terminate()
        if client:
            client.process.terminate()
            code = client.process.wait(180)
            bad = code != 0 or REPORT.search(client.log.read_text(errors="replace"))
            faults += bool(bad)
            tell(f"the end: {code}, {actions} actions, {faults} faults")
    finally:
        if client:
            client.process.kill()
        screen.close()
    sys.exit(faults > 0)


main()
