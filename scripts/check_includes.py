#!/usr/bin/env python3
"""Fails on an include that goes against folders.txt, and on one of Qt's widget headers outside platform/."""
import pathlib
import re
import subprocess
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
INCLUDE = re.compile(r'^#include (?:"(\w+)/[^"]+"|<(?:(\w+)/)?(\w+)>)', re.MULTILINE)


def usable_folders():
    usable = {}
    for line in (ROOT / "folders.txt").read_text(encoding="utf-8").splitlines():
        if line and not line.startswith("#"):
            folder, colon, named = line.partition(":")
            usable[folder] = {folder, *(named.split() if colon else usable)}
    return usable


def widget_headers():
    folder = subprocess.check_output(["pkg-config", "--variable=includedir", "Qt6Widgets"], text=True).strip()
    return {header.name for header in (pathlib.Path(folder) / "QtWidgets").iterdir()}


def is_test(file):
    return file.stem.endswith(("Test", "Testing")) or "testing" in file.parts


def faults():
    widgets = widget_headers()
    for folder, usable in usable_folders().items():
        for path in sorted([*(ROOT / folder).rglob("*.h"), *(ROOT / folder).rglob("*.cpp")]):
            file = path.relative_to(ROOT)
            for include in INCLUDE.finditer(path.read_text(encoding="utf-8")):
                used, module, header = include.groups()
                if used and used not in usable and not is_test(file):
                    yield f"{file}: {include[0]}: {folder}/ may not use {used}/"
                elif folder != "platform" and (module == "QtWidgets" or header in widgets):
                    yield f"{file}: {include[0]}: only platform/ may use Qt's widgets"


def main():
    found = list(faults())
    print(*found, sep="\n")
    return 1 if found else 0


if __name__ == "__main__":
    sys.exit(main())
