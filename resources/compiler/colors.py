"""Derives every colour of the six styles from their tokens."""

from html import escape
from string import Template

from module import Kind, record
from raw_files import check_xml
from source import Source

COLOR_SETS_ID = 141
STYLE_SHEET_NUMBER, CHART_STYLE_NUMBER = 370, 382
COLOR_TABLES = ("kit.txt", "trade.txt")  # in the order of ColorTable
BLACK, WHITE = (0, 0, 0), (255, 255, 255)


def mix(a, b, percent):
    """`percent` of b in a."""
    return tuple(round(x + (y - x) * percent / 100) for x, y in zip(a, b))


def luminance(color):
    linear = [v / 12.92 if v <= 0.04045 else ((v + 0.055) / 1.055) ** 2.4 for v in (part / 255 for part in color)]
    return 0.2126 * linear[0] + 0.7152 * linear[1] + 0.0722 * linear[2]


def contrast(a, b):
    darker, lighter = sorted((luminance(a), luminance(b)))
    return (lighter + 0.05) / (darker + 0.05)


def fit(a, ground, ratio):
    """a, moved towards black or white until it stands `ratio` to 1 against the ground."""
    goal = max(BLACK, WHITE, key=lambda end: contrast(end, ground))
    steps = (mix(a, goal, percent) for percent in range(101))
    return next((color for color in steps if contrast(color, ground) >= ratio), goal)


class Style:
    def __init__(self, tokens):
        self.tokens = tokens
        self.names = {
            **tokens, "mix": mix, "fit": fit,
            "toink": lambda a: mix(a, tokens["ink"], 40),
            "toground": lambda a: fit(mix(a, tokens["ground"], 35), tokens["ground"], 3),
            "group": lambda a: mix(tokens["ground"], a, 55),
        }

    def color(self, rule, line):
        try:
            red, green, blue = eval(rule, {"__builtins__": {}}, self.names)
        except (NameError, SyntaxError, TypeError) as error:
            line.fail(f"'{rule}' is no colour: {error}")
        return red, green, blue

    def hex_tokens(self):
        return {name: "#%02X%02X%02X" % color for name, color in self.tokens.items()}


def compile_into(module, folder):
    """Returns the six styles."""
    styles = read_styles(Source(folder / "tokens.txt"))
    for index, style in enumerate(styles):
        module.add(Kind.TOKENS, index, record([record(name, colorref(color)) for name, color in style.tokens.items()]), folder)
    for table, name in enumerate(COLOR_TABLES):
        rows = [record(number, *(colorref(style.color(line.words[1], line)) for style in styles))
                for number, line in read_numbered(Source(folder / name)).items()]
        module.add(Kind.COLOR_TABLE, table, record(rows), folder / name)
    xml = color_sets_xml(folder, styles)
    check_xml(xml, folder)
    module.add(Kind.RAW, COLOR_SETS_ID, xml.encode(), folder)
    return styles


def read_styles(source):
    lines = source.lines()
    for line in lines:
        if len(line.words) != 7:
            line.fail("a token needs a colour in each of the six styles")
    return [Style({line.words[0]: parse_color(line.words[1 + index], line) for line in lines}) for index in range(6)]


def parse_color(word, line):
    try:
        red, green, blue = bytes.fromhex(word[1:])
    except ValueError:
        line.fail(f"'{word}' is not of the form #RRGGBB")
    return red, green, blue


def colorref(color):
    return int.from_bytes(bytes(color), "little")


def read_numbered(source):
    lines = {}
    for line in source.lines():
        for number in line.numbers(line.words[0]):
            if lines.setdefault(number, line) is not line:
                line.fail(f"colour {number} is already in {lines[number].place}")
    return lines


def color_sets_xml(folder, styles):
    numbered = read_numbered(Source(folder / "numbers.txt"))
    style_sheet = Template(Source(folder / "web-pages.css").text)
    chart_lines = Source(folder / "web-charts.txt").lines()
    xml = ["<?xml version='1.0' encoding='utf-8' ?>", "<Result>"]
    for index, style in enumerate(styles):
        xml.append(f'<Colorset style="{index}">')
        for number, line in numbered.items():
            red, green, blue = style.color(line.words[1], line)
            xml.append(f'<color ID="{number}" Name="{line.words[-1]}" R="{red}" G="{green}" B="{blue}"/>')
        xml.append(text_block(STYLE_SHEET_NUMBER, f"<!--\n{style_sheet.substitute(style.hex_tokens())}-->"))
        xml.append(text_block(CHART_STYLE_NUMBER, chart_style(chart_lines, style)))
        xml.append("</Colorset>")
    return "\n".join([*xml, *palettes_xml(Source(folder / "palettes.txt")), "</Result>"])


def text_block(number, text):
    return f'<color ID="{number}"><BlockData>{escape(text, quote=False)}</BlockData></color>'


def chart_style(lines, style):
    def value(line):
        return chart_style(line.children, style) if line.children else "{R:%d,G:%d,B:%d}" % style.color(line.words[-1], line)

    return "{" + ",".join(f"{line.words[0]}:{value(line)}" for line in lines) + "}"


def palettes_xml(source):
    xml = ["<SelectSymbolColor>"]
    for palette in source.lines():
        xml.append(f'<List ID="{palette.words[-1]}">')
        for index, row in enumerate(palette.children):
            colors = ",".join("(%d,%d,%d)" % parse_color(word, row) for word in row.words)
            xml.append(f'<Color List="{index}" RGB="{colors}"/>')
        xml.append("</List>")
    return [*xml, "</SelectSymbolColor>"]
