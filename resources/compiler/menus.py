"""Menus, tool bars and accelerator tables."""

from module import Kind, record
from source import Text, all_lines

COMMAND, SEPARATOR, POPUP = range(3)

VIRTUAL_KEYS = {
    "Esc": 0x1B, "Insert": 0x2D, "Delete": 0x2E, "Keypad+": 0x6B, "Keypad-": 0x6D,
    **{f"F{number}": 0x6F + number for number in range(1, 13)},
    **{key: ord(key) for key in "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"},
}


def compile_into(module, sources):
    lines = all_lines(sources)
    blocks = read_blocks(lines)
    for line in lines:
        keyword = line.words[0]
        if keyword == "block":
            continue
        if keyword not in COMPILERS or len(line.words) != 2:
            line.fail(f"expected 'block NAME' or one of {', '.join(COMPILERS)} and a number")
        kind, compile_lines = COMPILERS[keyword]
        expand_blocks(line, blocks)
        module.add(kind, line.number(line.words[1]), record(compile_lines(line.children)), line.place)


def read_blocks(lines):
    blocks = {}
    for line in lines:
        if line.words[0] == "block" and blocks.setdefault(line.words[-1], line) is not line:
            line.fail(f"this block is already in {blocks[line.words[-1]].place}")
    return blocks


def expand_blocks(line, blocks):
    """Puts the lines of a block in the place of each 'use NAME' below `line`."""
    children = []
    for child in line.children:
        if child.words[0] == "use":
            block = blocks.get(child.words[-1]) or child.fail("there is no such block")
            children += expand_blocks(block, blocks).children
        else:
            children.append(expand_blocks(child, blocks))
    line.children = children
    return line


def menu_items(lines):
    return [menu_item(line) for line in lines]


def context_menu(lines):
    return [record(POPUP, 0, "", menu_items(lines))]


def menu_item(line):
    if line.words == ["-"]:
        return record(SEPARATOR, 0, "", [])
    is_popup = line.words[0] == "popup"
    words = line.words[is_popup:]
    if len(words) not in ((1, 2) if is_popup else (2,)) or not isinstance(words[-1], Text):
        line.fail('expected: NUMBER "text", popup [NUMBER] "text", - or use NAME')
    number = line.number(words[0]) if len(words) == 2 else 0
    return record(POPUP if is_popup else COMMAND, number, words[-1], menu_items(line.children))


def tool_bar_buttons(lines):
    """Each line is a group of buttons; separators stand between the groups."""
    commands = []
    for line in lines:
        commands += [0] + [number for word in line.words for number in line.numbers(word)]
    return [record(command) for command in commands[1:]]


def accelerators(lines):
    return [accelerator(line) for line in lines]


def accelerator(line):
    *modifiers, key = line.words[:-1] or [""]
    if key not in VIRTUAL_KEYS or not set(modifiers) <= {"Ctrl", "Shift", "Alt"}:
        line.fail("expected: [Ctrl] [Shift] [Alt] KEY COMMAND")
    pressed = (name in modifiers for name in ("Ctrl", "Shift", "Alt"))
    return record(VIRTUAL_KEYS[key], *pressed, line.number(line.words[-1]))


COMPILERS = {
    "menu": (Kind.MENU, menu_items),
    "context": (Kind.MENU, context_menu),
    "toolbar": (Kind.TOOL_BAR, tool_bar_buttons),
    "accelerators": (Kind.ACCELERATORS, accelerators),
}
