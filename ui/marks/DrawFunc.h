#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

#include <string_view>

class CDC;

enum class ArrowDirection { Down, Up };

// Small marks that charts and grids share. None of them changes a tool or a mode of the device context.
class CDrawFunc {
public:
    static constexpr BYTE DOTTED = 0b10101010;

    // A level or upright line, without its last pixel. The pattern has a bit for each of eight pixels, highest first.
    static void DrawArtLine(CDC& dc, CPoint from, CPoint to, BYTE pattern, COLORREF color, COLORREF backColor);

    // The mark beside a value, in the place of one digit: risen or fallen, unchanged.
    static void DrawArrow(CDC& dc, ArrowDirection direction, COLORREF color, const CRect& place);
    static void DrawEven(CDC& dc, COLORREF color, const CRect& place);
    static void DrawTriangle(CDC& dc, ArrowDirection direction, COLORREF color, const CRect& place);

    // The box behind a text that stands inside a chart.
    static void DrawAdumbrate(CDC& dc, const CRect& rect, COLORREF shade);
    // A status mark: one character on a box, in the current font.
    static void DrawTextICON(CDC& dc, const CRect& rect, std::string_view text, COLORREF ink, COLORREF ground);

    // Place of a time between opening and close, all in seconds; never outside the rectangle.
    static int MapMinuteX(int time, int open, int close, const CRect& rect);
};

// A value against the largest of its kind. Bids grow from the right and asks from the left: both from their price.
class CBar {
public:
    enum class From { Left, Right };

    static void DrawBar(CDC& dc, const CRect& rect, double maximum, double value, COLORREF color, From from);
};
