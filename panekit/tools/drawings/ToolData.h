// A drawing as it is stored. Its points are bars and values, not pixels, so that it moves with the chart.
#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/String.h"
#include "platform/drawing/DrawingConstants.h"

#include <array>

// Members with a capital letter are the fields of the stored text.
struct ToolPoint {
    int Date = 0;
    int Time = 0;
    double Value = 0;
    int BarIndex = 0;  // index of the bar when the point was placed; Date and Time are used to find the bar

    static ToolPoint From(const CToolLogicPoint& point) { return {point.date, point.time, point.value, point.bar}; }
    bool IsOnSameBar(const ToolPoint& other) const { return Date == other.Date && Time == other.Time; }
    bool operator==(const ToolPoint&) const = default;
};

struct NoteInfo {
    enum Style { Bold = 1, Italic = 2, Underline = 4 };
    enum Alignment { Left, Center, Right };

    int FontStyle = 0;
    int Align = Left;
    COLORREF TextColor = RGB(255, 0, 0);
    CString Text;
    int FontSize = 12;  // points

    bool operator==(const NoteInfo&) const = default;
};

struct StyleInfo {
    static constexpr COLORREF TOOL_COLOR = ~0U;  // stands for the colour that the current style has for the tool
    static constexpr int MAX_WIDTH = 5;

    int LineStyle = PS_SOLID;
    int LineWidth = 1;
    COLORREF FillColor = TOOL_COLOR;
    COLORREF LineColor = TOOL_COLOR;

    bool operator==(const StyleInfo&) const = default;
};

struct ToolData {
    int ToolID = Tool::Pointer;
    CString AreaKey;
    int Period = 0;
    bool AllAreas = false;
    std::array<ToolPoint, 3> Points;
    int Reserved = -1;
    NoteInfo Note;    // used by notes only
    StyleInfo Style;  // used by all drawings except notes

    bool operator==(const ToolData&) const = default;
};
