"""Dialog templates: reads rows of controls and lays them out. The notation is described in the README."""

from layout import LINE_HEIGHT, Box, Column, Group, Row, Stack, align, text_width
from module import Kind, record
from source import Text, all_lines

# In the order of ControlKind, ControlFlag and DialogFrame.
KINDS = ("label link picture line placeholder group button check radio edit spin combo listbox checklist listview tree "
         "tabs progress time").split()
FLAGS = ("hidden disabled first default center right multiline readonly password number editable pushlike multiselect "
         "ownerdraw report notify noime").split()
FRAMES = "fixed resizable bare child".split()

NO_ID = 65535
EDGE = 8
FIELD_HEIGHT = 15
BUTTON_WIDTH = 44
PANELS = ("placeholder", "listbox", "checklist", "listview", "tree", "tabs")
SIZES = {
    "picture": (16, 16), "line": (10, 1), "edit": (60, FIELD_HEIGHT), "spin": (9, FIELD_HEIGHT), "combo": (60, FIELD_HEIGHT),
    "progress": (100, 6), "time": (60, FIELD_HEIGHT), **dict.fromkeys(PANELS, (100, 90)),
}
# Their texts are strings of the module, so that they follow its language.
SHORTHANDS = {"ok": (1, 20030, {"default"}), "cancel": (2, 20031, set())}


class Control(Box):
    def __init__(self, kind, line):
        super().__init__()
        self.line, self.options, self.has_own_text, self.rect = line, {}, False, None
        self.kind, self.id, self.text, self.flags = kind, NO_ID, "", set()

    def read(self, word):
        name, _, value = word.partition("=")
        if word.isdecimal():
            self.id = int(word)
        elif word in FLAGS or word == "wide":
            self.flags.add(word)
        elif name in ("w", "h", "icon", "at") and value:
            self.options[name] = [self.line.number(part) for part in value.split(",")]
        else:
            self.line.fail(f"'{word}' is neither a control nor an option")

    def option(self, name, otherwise):
        return self.options[name][0] if name in self.options else otherwise

    def measure(self):
        if self.kind == "label" and ("\n" in self.text or self.option("h", 0) >= 2 * LINE_HEIGHT):
            self.flags.add("multiline")
        width, height = self.natural_size()
        self.width, self.height = self.option("w", width), self.option("h", height)
        self.is_block = self.kind in PANELS or (self.kind == "edit" and "multiline" in self.flags)
        stretches = self.is_block or self.kind in ("edit", "combo", "line", "progress") or (self.kind == "label" and not self.text)
        self.wide = "wide" in self.flags or (stretches and ("w" not in self.options or self.is_block))
        self.tall = self.is_block

    def natural_size(self):
        width = text_width(self.text)
        icon = 12 if "icon" in self.options else 0
        if self.kind == "button" or "pushlike" in self.flags:
            return (max(BUTTON_WIDTH, width + icon + 12) if self.text else FIELD_HEIGHT), FIELD_HEIGHT
        if self.kind in ("check", "radio"):
            return width + 14, 12
        if self.kind in ("label", "link"):
            return (width + 2 if self.text else 40), LINE_HEIGHT * (self.text.count("\n") + 1)
        return SIZES.get(self.kind, (0, 0))

    def place(self, x, y, width, height):
        self.rect = (x, y, width, height)

    def record(self):
        flags = sum(1 << bit for bit, name in enumerate(FLAGS) if name in self.flags)
        return record(KINDS.index(self.kind), self.id, self.text, *self.rect, flags, self.option("icon", 0))


class Dialog:
    def __init__(self, line, module):
        self.module = module
        self.line, self.controls = line, []
        self.caption = next((word for word in line.words if isinstance(word, Text)), "")
        self.frame, self.measures = "fixed", {"w": 0, "h": 0, "edge": EDGE}
        for word in line.words[2:]:
            self.read_option(word)
        self.lay_out(self.read_column(line.children))
        self.mark_radio_sets()

    def read_option(self, word):
        name, _, value = word.partition("=")
        if word in FRAMES:
            self.frame = word
        elif name in self.measures:
            self.measures[name] = self.line.number(value)
        elif not isinstance(word, Text):
            self.line.fail(f"'{word}' is no option of a dialog")

    def lay_out(self, column):
        edge = self.measures["edge"]
        self.width = max(self.measures["w"], column.width + 2 * edge)
        self.height = max(self.measures["h"], column.height + 2 * edge)
        column.place(edge, edge, self.width - 2 * edge, self.height - 2 * edge)

    def mark_radio_sets(self):
        """The radio buttons of a group, or from one marked 'first', are a set whatever stands between them."""
        radios = [index for index, control in enumerate(self.controls) if control.kind == "radio"]
        for previous, index in zip([None, *radios], radios):
            if previous is None or any(control.kind == "group" for control in self.controls[previous:index]):
                self.controls[index].flags.add("first")
        for index, following in zip(radios, [*radios[1:], None]):
            if (following is None or "first" in self.controls[following].flags) and index + 1 < len(self.controls):
                self.controls[index + 1].flags.add("first")

    def read_column(self, lines, aligned_columns=0):
        rows = [row for row in map(self.read_row, lines) if row]
        align(rows, aligned_columns)
        align([row for row in rows if is_titled_field(row)], 1)
        return Column(rows)

    def read_row(self, line):
        keyword = line.words[0]
        if isinstance(keyword, Text) or keyword not in ("row", "column", "grid", "stack", "group"):
            return self.read_line_of_controls(line)
        if not line.children:
            line.fail(f"the {keyword} is empty")
        if keyword == "row":
            rows = [row for row in map(self.read_row, line.children) if row]
            return Row([box for row in rows for box in row.boxes])
        if keyword == "stack":
            return Row([Stack([self.read_row(child) for child in line.children])])
        if keyword == "group":
            return Row([Group(self.read_boxes(line, line.words)[0], self.read_column(line.children))])
        return Row([self.read_column(line.children, max(len(child.words) for child in line.children) if keyword == "grid" else 0)])

    def read_line_of_controls(self, line):
        if line.children:
            line.fail("only row, column, grid, stack and group have lines below them")
        if line.words == ["fill"]:
            return Row([Box(tall=True)])
        is_button_line = line.words[0] == "buttons"
        boxes = self.read_boxes(line, line.words[is_button_line:])
        if is_button_line and all(isinstance(box, Control) for box in boxes):
            boxes.insert(0, Box(wide=True))
        if not boxes:
            return None
        row = Row(boxes)
        row.is_block |= is_button_line
        return row

    def read_boxes(self, line, words):
        """The boxes of a line, without the controls that have a place of their own."""
        boxes = []
        for word in words:
            last = boxes[-1] if boxes and isinstance(boxes[-1], Control) else None
            if isinstance(word, Text):
                if not last or not takes_text(last):
                    last = Control("label", line)
                    boxes.append(last)
                last.text, last.has_own_text = word, True
            elif word in ("space", "indent"):
                boxes.append(Box(wide=True) if word == "space" else Box(width=8))
            elif word in SHORTHANDS:
                boxes.append(self.make_standard_button(line, *SHORTHANDS[word]))
            elif word in KINDS:
                boxes.append(Control(word, line))
            else:
                (last or Control("label", line)).read(word)
        for control in (box for box in boxes if isinstance(box, Control)):
            self.add(control)
        return [box for box in boxes if not getattr(box, "rect", None)]

    def make_standard_button(self, line, number, string, flags):
        button = Control("button", line)
        button.id, button.text, button.flags = number, self.module.get_string(string), set(flags)
        return button

    def add(self, control):
        if control.id != NO_ID and any(other.id == control.id for other in self.controls):
            control.line.fail(f"there are two controls {control.id}")
        control.measure()
        if "at" in control.options:
            control.place(*control.options["at"])
        self.controls.append(control)

    def record(self):
        return record(self.caption, FRAMES.index(self.frame), self.width, self.height, [control.record() for control in self.controls])


def takes_text(control):
    """Whether a text that follows the control is its own; else it is a label."""
    return not control.has_own_text and control.kind in ("label", "link", "group", "button", "check", "radio")


def is_titled_field(row):
    kinds = [getattr(box, "kind", "") for box in row.boxes[:2]]
    return len(kinds) == 2 and kinds[0] == "label" and (kinds[1] in ("edit", "combo", "time", "progress", "label") or isinstance(row.boxes[1], Stack))


def compile_into(module, sources):
    for line in all_lines(sources):
        if line.words[0] != "dialog" or len(line.words) < 2:
            line.fail("expected: dialog NUMBER")
        module.add(Kind.DIALOG, line.number(line.words[1]), Dialog(line, module).record(), line.place)
