"""The file that platform/resources/ResourceModule.cpp reads.

Signature, Adler-32 of the rest, then one record (kind, number, name, data) an entry. In a record a number is
32 bits, little-endian, and a text or block is its length followed by its bytes.
"""

import enum
import struct
import zlib

from source import SourceError

SIGNATURE = b"velVersion 1"

Kind = enum.IntEnum("Kind", "STRING DIALOG MENU TOOL_BAR ACCELERATORS BITMAP ICON CURSOR SOUND RAW TOKENS COLOR_TABLE")


def record(*values):
    """Packs numbers, texts and bytes; a list is its length followed by its records."""
    parts = []
    for value in values:
        if isinstance(value, int):
            parts.append(struct.pack("<i", value))
        elif isinstance(value, list):
            parts += [record(len(value)), *value]
        else:
            data = value.encode() if isinstance(value, str) else value
            parts += [record(len(data)), data]
    return b"".join(parts)


class Module:
    def __init__(self):
        self.entries = {}  # (kind, number, name) -> (data, place in the sources)

    def copy(self):
        module = Module()
        module.entries = dict(self.entries)
        return module

    def add(self, kind, number, data, place, name=""):
        key = (kind, number, name)
        if key in self.entries:
            raise SourceError(place, f"{kind.name.lower()} {number or name} is already in {self.entries[key][1]}")
        self.entries[key] = (data, place)

    def get_string(self, number):
        return self.entries[Kind.STRING, number, ""][0].decode()

    def remove(self, kind, number):
        self.entries.pop((kind, number, ""), None)

    def save(self, path):
        body = b"".join(record(*key, data) for key, (data, _) in sorted(self.entries.items()))
        path.parent.mkdir(parents=True, exist_ok=True)
        draft = path.with_suffix(".new")
        draft.write_bytes(SIGNATURE + struct.pack("<I", zlib.adler32(body)) + body)
        draft.replace(path)
