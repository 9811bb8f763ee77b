#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

#include <string_view>

class CDC;

enum class ArrowDirection { Down, Up };

// Draws small marks for charts and grids. No function changes a pen, a font or a mode of the device context.
class CDrawFunc {
public:
    static constexpr BYTE DOTTED = 0b10101010;

    // A horizontal or vertical line, without its last pixel. The pattern repeats every eight pixels, beginning with the
    // highest bit.
    static void DrawArtLine(CDC& dc, CPoint from, CPoint to, BYTE pattern, COLORREF color, COLORREF backColor);

    // Marks beside a value, as wide as a digit. DrawArrow shows that the value has risen or fallen, DrawEven that it is
    // unchanged.
    static void DrawArrow(CDC& dc, ArrowDirection direction, COLORREF color, const CRect& place);
    static void DrawEven(CDC& dc, COLORREF color, const CRect& place);
    static void DrawTriangle(CDC& dc, ArrowDirection direction, COLORREF color, const CRect& place);

    // The background of a text inside a chart.
    static void DrawAdumbrate(CDC& dc, const CRect& rect, COLORREF shade);
    // A status mark: one character on a coloured box, in the current font.
    static void DrawTextICON(CDC& dc, const CRect& rect, std::string_view text, COLORREF ink, COLORREF ground);

    // MapMinuteX returns the x of `time` on an axis from `open` to `close`, all in seconds. The result is never beyond
    // the edges of `rect`.
    static int MapMinuteX(int time, int open, int close, const CRect& rect);
    // The distance in pixels from `point` to the line between the two ends.
    static double GetDistance(CPoint point, CPoint from, CPoint to);
};

// A bar whose length compares `value` with `maximum`. In an order book, bid bars start at the right and ask bars at the
// left, each beside its price.
class CBar {
public:
    enum class From { Left, Right };

    static void DrawBar(CDC& dc, const CRect& rect, double maximum, double value, COLORREF color, From from);
};
