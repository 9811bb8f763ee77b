"""Boxes that find their size and place in a dialog. All measures are dialog units (two pixels)."""

import math
import unicodedata

GAP = 4
GROUP_GAP = 6
GROUP_PADDING = 6
GROUP_TITLE_HEIGHT = 12
LINE_HEIGHT = 10


def text_width(text):
    """A little more than the 15-pixel dialog face needs for the longest line."""

    def pixels(char):
        if unicodedata.east_asian_width(char) in "WFA":
            return 15
        return 0 if char == "&" else 5 if char in " .,:;()[]/!ilj" else 13 if char in "MW%m" else 10 if char.isupper() else 9

    return max(math.ceil(sum(map(pixels, line)) / 2) for line in text.split("\n"))


class Box:
    """Alone, it is an empty space. A box that is `wide` or `tall` takes what room is left."""

    def __init__(self, width=0, height=0, wide=False, tall=False):
        self.width, self.height, self.wide, self.tall = width, height, wide, tall
        self.is_block = False  # starts at the top of its row; others are centred in it

    def place(self, x, y, width, height):
        pass


def share(sizes, grows, room):
    """Hands the room that `sizes` leave to those that grow."""
    spare, takers = room - sum(sizes), sum(grows)
    shared = []
    for size, grow in zip(sizes, grows):
        extra = spare // takers if grow else 0
        spare, takers = spare - extra, takers - grow
        shared.append(size + extra)
    return shared


class Row(Box):
    def __init__(self, boxes):
        self.boxes = boxes
        self.gaps = [self.gap_between(left, right) for left, right in zip(boxes, boxes[1:])] + [0]
        super().__init__(0, max(box.height for box in boxes), any(box.wide for box in boxes), any(box.tall for box in boxes))
        self.is_block = any(box.is_block for box in boxes)
        self.set_widths([box.width for box in boxes])

    @staticmethod
    def gap_between(left, right):
        return 0 if getattr(right, "kind", "") == "spin" else GROUP_GAP if left.is_block and right.is_block else GAP

    def set_widths(self, widths):
        self.widths = widths
        self.width = sum(widths) + sum(self.gaps)

    def place(self, x, y, width, height):
        widths = share(self.widths, [box.wide for box in self.boxes], width - sum(self.gaps))
        for box, box_width, gap in zip(self.boxes, widths, self.gaps):
            if box.is_block:
                box.place(x, y, box_width, height)
            else:
                box.place(x, y + (0 if self.is_block else (height - box.height) // 2), box_width, box.height)
            x += box_width + gap


class Column(Box):
    def __init__(self, rows):
        self.rows = rows
        self.gaps = [GROUP_GAP if upper.is_block or lower.is_block else GAP for upper, lower in zip(rows, rows[1:])] + [0]
        super().__init__(max((row.width for row in rows), default=0), sum(row.height for row in rows) + sum(self.gaps),
                         any(row.wide for row in rows), any(row.tall for row in rows))
        self.is_block = True

    def place(self, x, y, width, height):
        heights = share([row.height for row in self.rows], [row.tall for row in self.rows], height - sum(self.gaps))
        for row, row_height, gap in zip(self.rows, heights, self.gaps):
            row.place(x, y, width, row_height)
            y += row_height + gap


class Stack(Box):
    """Rows in the same place, of which the code shows one."""

    def __init__(self, rows):
        self.rows = rows
        super().__init__(max(row.width for row in rows), max(row.height for row in rows),
                         any(row.wide for row in rows), any(row.tall for row in rows))
        self.is_block = any(row.is_block for row in rows)

    def place(self, x, y, width, height):
        for row in self.rows:
            row.place(x, y, width, height)


class Group(Box):
    def __init__(self, frame, column):
        self.frame, self.column = frame, column
        super().__init__(max(column.width, text_width(frame.text)) + 2 * GROUP_PADDING,
                         column.height + GROUP_TITLE_HEIGHT + GROUP_PADDING, True, column.tall)
        self.is_block = True

    def place(self, x, y, width, height):
        self.frame.place(x, y, width, height)
        self.column.place(x + GROUP_PADDING, y + GROUP_TITLE_HEIGHT,
                          width - 2 * GROUP_PADDING, height - GROUP_TITLE_HEIGHT - GROUP_PADDING)


def align(rows, columns):
    """Gives the first boxes of the rows equal widths, column by column."""
    for index in range(columns):
        members = [row for row in rows if index < len(row.boxes) and len(row.boxes) > 1]
        widest = max((row.widths[index] for row in members), default=0)
        for row in members:
            row.set_widths(row.widths[:index] + [widest] + row.widths[index + 1:])
