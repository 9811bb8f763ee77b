"""The notation that all sources share: lines of words and "texts", nested by indentation; # starts a comment."""

import re

WORD = re.compile(r'"(?:\\.|[^"\\])*"|#(?: .*|$)|[^\s"]+|"')
ESCAPES = {"n": "\n", "r": "\r", "t": "\t", '"': '"', "\\": "\\"}


class SourceError(Exception):
    def __init__(self, place, message):
        super().__init__(f"{place}: error: {message}")


class Text(str):
    """A word that stood in quotes."""


class Line:
    def __init__(self, place, words, indent=-1):
        self.place, self.words, self.indent, self.children = place, words, indent, []

    def fail(self, message):
        raise SourceError(self.place, message)

    def number(self, word):
        if isinstance(word, Text) or not word.isdecimal():
            self.fail(f"a number is expected, not '{word}'")
        return int(word)

    def numbers(self, word):
        """The numbers of '7', '7-9' or '7,12'."""
        ranges = (part.partition("-") for part in word.split(","))
        return [number for first, _, last in ranges for number in range(self.number(first), self.number(last or first) + 1)]


class Source:
    def __init__(self, path, name="", text=None):
        self.path, self.name = path, name
        self.text = path.read_text(encoding="utf-8") if text is None else text

    def lines(self):
        """The lines that are not indented; the others are their children."""
        open_lines = [Line(self.path, [])]
        for number, text in enumerate(self.text.split("\n"), 1):
            place = f"{self.path}:{number}"
            line = Line(place, split_words(text, place), len(text) - len(text.lstrip()))
            if not line.words:
                continue
            while open_lines[-1].indent >= line.indent:
                open_lines.pop()
            open_lines[-1].children.append(line)
            open_lines.append(line)
        return open_lines[0].children


def split_words(text, place):
    words = []
    for word in WORD.findall(text):
        if word == '"':
            raise SourceError(place, "a text lacks its closing quote")
        if word[0] == '"':
            words.append(Text(re.sub(r"\\(.)", lambda match: ESCAPES.get(match[1], match[0]), word[1:-1])))
        elif word != "#" and not word.startswith("# "):
            words.append(word)
    return words


def read_sources(folder):
    paths = sorted(path for path in folder.rglob("*") if path.is_file() and path.name != "README.md")
    return [Source(path, path.relative_to(folder).as_posix()) for path in paths]


def all_lines(sources):
    return [line for source in sources for line in source.lines()]
