#!/usr/bin/env python3
"""Measures the real program on a screen of its own: the start, the login, and what it takes while a page is open.

    bench/session.py build/release/bin/pelmkorvan [--starts 5] [--days 30]

With --days it lets so many market days pass afterwards, at 3,000 times the speed, and reports the memory of each.
Needs Xvfb, openbox and xdotool."""

import argparse
import ctypes
import json
import os
import pathlib
import re
import socket
import statistics
import subprocess
import tempfile
import time

PATIENCE = 60  # seconds
SETTLED_SECS, WATCHED_SECS = 20, 30
WIDTH, HEIGHT = 1920, 1080
LOGIN_WINDOW = (WIDTH // 2 - 150, HEIGHT // 2 - 200, 300, 400)
QUOTES = (100, 130, 600, 150)  # of the first page; the login window lies below


def screen_and_manager():
    read_end, write_end = os.pipe()
    server = subprocess.Popen(["Xvfb", "-displayfd", str(write_end), "-screen", "0", f"{WIDTH}x{HEIGHT}x24", "-dpi", "96"],
                              pass_fds=[write_end], stderr=subprocess.DEVNULL)
    os.environ["DISPLAY"] = ":" + os.read(read_end, 16).decode().strip()
    manager = subprocess.Popen(["openbox"], stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
    time.sleep(1)
    return manager, server


class Screen:
    def __init__(self):
        self.x11 = ctypes.CDLL("libX11.so.6")
        for function in (self.x11.XOpenDisplay, self.x11.XGetImage):
            function.restype = ctypes.c_void_p
        self.x11.XDefaultRootWindow.restype = self.x11.XGetPixel.restype = ctypes.c_ulong
        self.display = ctypes.c_void_p(self.x11.XOpenDisplay(None))
        self.root = ctypes.c_ulong(self.x11.XDefaultRootWindow(self.display))

    def colors(self, x, y, width, height):
        """How many there are on a coarse grid in that part."""
        image = ctypes.c_void_p(
            self.x11.XGetImage(self.display, self.root, x, y, width, height, ctypes.c_ulong(0xFFFFFF), 2))
        found = {self.x11.XGetPixel(image, i, j) for i in range(0, width, 5) for j in range(0, height, 3)}
        self.x11.XDestroyImage(image)
        return len(found)


def title():
    return subprocess.run(["xdotool", "getactivewindow", "getwindowname"], capture_output=True, text=True).stdout


def seconds_until(condition, since, patience=PATIENCE):
    while not condition():
        if time.monotonic() > since + patience:
            return None
        time.sleep(0.005)
    return time.monotonic() - since


def is_login_shown(screen):
    """The picture of the start, which comes first at the same place, has no title; the main window's has brackets."""
    shown = title().strip()
    return shown and "[" not in shown and screen.colors(*LOGIN_WINDOW) > 10


def log_in(screen):
    """A key can be lost while the program is busy."""
    for _ in range(10):
        subprocess.run(["xdotool", "key", "Return"], check=True)
        seconds = seconds_until(lambda: screen.colors(*QUOTES) > 10, time.monotonic(), patience=6)
        if seconds:
            return seconds
    raise SystemExit(f"no login; the active window is {title()!r}")


def family(process):
    found = [process]
    for child in subprocess.run(["pgrep", "-P", str(process)], capture_output=True, text=True).stdout.split():
        found += family(int(child))
    return found


def megabytes(process):
    rolls = [pathlib.Path(f"/proc/{each}/smaps_rollup").read_text() for each in family(process)]
    return sum(int(re.search(r"^Pss:\s+(\d+)", roll, re.M)[1]) for roll in rolls) // 1024


def processor_seconds(process):
    fields = [pathlib.Path(f"/proc/{each}/stat").read_text().rsplit(")")[1].split() for each in family(process)]
    return sum(int(each[11]) + int(each[12]) for each in fields) / os.sysconf("SC_CLK_TCK")


def ask(folder, command):
    with socket.socket(socket.AF_UNIX) as connection:
        connection.connect(f"{folder}/embedded/control")
        connection.sendall(command.encode() + b"\n")
        return connection.makefile(encoding="utf-8").readline().removeprefix("ok ")


def watch_days(process, folder, count):
    ask(folder, "speed 3000")
    most = {}
    while len(most) <= count:
        date = json.loads(ask(folder, "state"))["tradingDate"]
        if most and date not in most:
            print("  {}: at most {} MB".format(*list(most.items())[-1]), flush=True)
        most[date] = max(most.get(date, 0), megabytes(process))
        time.sleep(0.5)


def measure(program, folder, screen, is_last, days):
    (folder / "embedded").mkdir()
    (folder / "embedded/embedded.ini").write_text("Control = 1\nSeed = 1\n")
    started = time.monotonic()
    client = subprocess.Popen([program, "--data", str(folder)], stderr=subprocess.DEVNULL)
    try:
        start = seconds_until(lambda: is_login_shown(screen), started)
        if not start:
            raise SystemExit("no login window")
        time.sleep(2)
        login = log_in(screen)
        if is_last:
            time.sleep(SETTLED_SECS)
            before = processor_seconds(client.pid)
            time.sleep(WATCHED_SECS)
            share = (processor_seconds(client.pid) - before) / WATCHED_SECS
            print(f"with the first page: {megabytes(client.pid)} MB (Pss), {100 * share:.1f} % of a core", flush=True)
            if days:
                watch_days(client.pid, folder, days)
        return start, login
    finally:
        client.terminate()
        client.wait()


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("program")
    parser.add_argument("--starts", type=int, default=5)
    parser.add_argument("--days", type=int, default=0)
    options = parser.parse_args()
    helpers = screen_and_manager()
    try:
        screen = Screen()
        times = []
        for number in range(options.starts):
            with tempfile.TemporaryDirectory() as folder:
                times.append(measure(options.program, pathlib.Path(folder), screen, number + 1 == options.starts,
                                     options.days))
        for name, values in zip(("start to login window", "login to live page"), zip(*times)):
            print(f"{name}: median {statistics.median(values):.2f} s, most {max(values):.2f} s")
    finally:
        for helper in helpers:
            helper.terminate()


if __name__ == "__main__":
    main()
