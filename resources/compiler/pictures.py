"""Renders the icons, bitmaps and cursors that the lists in pictures/ put together from the drawings."""

import hashlib
import re
import subprocess
from concurrent.futures import ThreadPoolExecutor
from dataclasses import dataclass

from module import Kind, record
from source import Line, SourceError, all_lines

ICON_SIZES = (16, 20, 24, 32)
CURSOR_SIZE = 32
GRID = "0 0 24 24"
DRAWING = re.compile(r'<(symbol|svg) id="([^"]+)"(?: viewBox="([^"]+)")?[^>]*>(.*?)</\1>', re.DOTALL)


@dataclass
class Picture:
    kind: Kind
    number: int
    line: Line
    cells: list  # rows of the names of drawings
    cell_width: int
    cell_height: int
    style: int = 0
    hot_spot: tuple = (0, 0)

    @property
    def size(self):
        return self.cell_width * len(self.cells[0]), self.cell_height * len(self.cells)


def compile_into(module, sources, styles, cache):
    drawings = read_drawings(source for source in sources if source.name.endswith(".svg"))
    lists = [source for source in sources if source.name.endswith(".txt")]
    pictures = [picture for line in all_lines(lists) for picture in read_pictures(line)]
    svgs = [compose(picture, drawings, styles[picture.style].hex_tokens()) for picture in pictures]
    for picture, svg, png in zip(pictures, svgs, render_all(svgs, cache)):
        is_mask = '="#' not in svg
        data = record(png, *picture.size, picture.cell_width, is_mask, *picture.hot_spot)
        name = str(picture.cell_width) if picture.kind == Kind.ICON else ""
        module.add(picture.kind, picture.number, data, picture.line.place, name)


def read_drawings(sources):
    drawings = {}
    for source in sources:
        for _, name, view_box, body in DRAWING.findall(source.text):
            if name in drawings:
                raise SourceError(source.path, f"there are two drawings '{name}'")
            drawings[name] = (view_box or GRID, body)
    return drawings


def read_pictures(line):
    options = dict(word.split("=") for word in line.words if "=" in word)
    keyword, numbers, *names = [word for word in line.words if "=" not in word]
    cells = [row.words for row in line.children] or [names]
    width, height = map(line.number, options.get("size", "16x16").split("x"))
    hot_spot = tuple(map(line.number, options.get("hot", "0,0").split(",")))
    for index, number in enumerate(line.numbers(numbers)):
        style = options.get("style", "0")
        style = index if style == "each" else line.number(style)
        if keyword == "icon":
            yield from (Picture(Kind.ICON, number, line, cells, size, size, style) for size in ICON_SIZES)
        elif keyword == "bitmap":
            yield Picture(Kind.BITMAP, number, line, cells, width, height, style)
        elif keyword == "cursor":
            yield Picture(Kind.CURSOR, number, line, cells, CURSOR_SIZE, CURSOR_SIZE, style, hot_spot)
        else:
            line.fail("expected icon, bitmap or cursor")


def compose(picture, drawings, tokens):
    images = []
    for row, names in enumerate(picture.cells):
        for column, name in enumerate(names):
            place = f'x="{column * picture.cell_width}" y="{row * picture.cell_height}"'
            images.append(f'<svg {place} width="{picture.cell_width}" height="{picture.cell_height}" {image(picture, name, drawings)}</svg>')
    svg = ('<svg xmlns="http://www.w3.org/2000/svg" width="%d" height="%d" color="white" fill="none" stroke-linecap="round" '
           'stroke-linejoin="round" font-family="WenQuanYi Zen Hei" text-anchor="middle">%s</svg>') % (*picture.size, "".join(images))
    return re.sub(r"\$(\w+)", lambda name: tokens.get(name[1]) or picture.line.fail(f"there is no token '{name[1]}'"), svg)


def image(picture, name, drawings):
    """The attributes and the content of the element that shows one drawing."""
    view_box, body = drawing(picture, name, drawings)
    if picture.kind == Kind.CURSOR:  # outlined, to be seen on every ground
        return (f'viewBox="0 0 32 32"><g color="$ground" stroke="$ground" stroke-width="3.4">{body}</g>'
                f'<g color="$ink" stroke="$ink" stroke-width="1.2">{body}</g>')
    width, height = map(float, view_box.split()[2:])
    pixels_per_unit = min(picture.cell_width / width, picture.cell_height / height)
    return f'viewBox="{view_box}" stroke="currentColor" stroke-width="{line_width(picture) / pixels_per_unit:.2f}">{body}'


def drawing(picture, name, drawings):
    """Its view box, and its content with the drawings that it uses put in."""
    view_box, body = drawings.get(name) or picture.line.fail(f"there is no drawing '{name}'")
    return view_box, re.sub(r'<use href="#([^"]+)"([^>]*)/>', lambda use: f"<g{use[2]}>{drawing(picture, use[1], drawings)[1]}</g>", body)


def line_width(picture):
    """In pixels."""
    side = min(picture.cell_width, picture.cell_height)
    return 1.2 if side < 20 else 1.4 if side < 24 else 1.6 if side < 32 else 2


def render_all(svgs, cache):
    """PNG files; only what changed since the last build is rendered."""
    cache.mkdir(parents=True, exist_ok=True)

    def render(svg):
        path = cache / f"{hashlib.sha1(svg.encode()).hexdigest()}.png"
        if not path.exists():
            draft = path.with_suffix(".new")
            subprocess.run(["rsvg-convert", "-o", draft], input=svg.encode(), check=True)
            draft.replace(path)
        return path.read_bytes()

    distinct = set(svgs)
    with ThreadPoolExecutor(4) as pool:
        rendered = dict(zip(distinct, pool.map(render, distinct)))
    return [rendered[svg] for svg in svgs]
