// Draws the parts of controls, such as faces and check marks, in the theme's colours, for any window that should look
// like a control.
#pragma once

#include "platform/drawing/DC.h"

#include <optional>

constexpr UINT DT_ONE_LINE = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS;
constexpr UINT DT_CELL = DT_ONE_LINE | DT_NOPREFIX;

constexpr int BST_UNCHECKED = 0, BST_CHECKED = 1, BST_INDETERMINATE = 2;
constexpr int checkMarkSize = 16;

enum class Direction { Left, Up, Right, Down };
enum class SortMark { None, Ascending, Descending };

struct ControlState {
    bool enabled = true;
    bool hot = false;
    bool pressed = false;  // pressed or switched on
    bool focused = false;
};

struct ButtonColors {
    COLORREF ground;
    COLORREF ink;

    bool operator==(const ButtonColors&) const = default;
};

// DrawButtonFace and DrawFlatFace draw a button's background, and return the colour for its text. DrawFlatFace draws a
// background only under the mouse or while the button is pressed.
COLORREF DrawButtonFace(CDC& dc, const CRect& rect, ControlState state, std::optional<ButtonColors> filled = {});
COLORREF DrawFlatFace(CDC& dc, const CRect& rect, ControlState state);

// DrawCheckMark, DrawRadioMark and DrawChevron draw in the middle of `cell`.
void DrawCheckMark(CDC& dc, const CRect& cell, int check, ControlState state = {});
void DrawRadioMark(CDC& dc, const CRect& cell, bool chosen, ControlState state = {});
void DrawChevron(CDC& dc, const CRect& cell, Direction direction, COLORREF color);

void DrawFocusFrame(CDC& dc, const CRect& insideBorder);
void DrawGroupBox(CDC& dc, const CRect& rect, cstr title, COLORREF titleColor);
void DrawChosenRow(CDC& dc, const CRect& row);
void DrawColumnHead(CDC& dc, const CRect& cell, cstr title, UINT alignment, SortMark mark, bool hot);

// Cuts a strip of `width` pixels off one side of `rect` and returns that strip.
CRect TakeLeft(CRect& rect, int width);
CRect TakeRight(CRect& rect, int width);
CRect TakeTop(CRect& rect, int height);  // the strip is never higher than `rect`
