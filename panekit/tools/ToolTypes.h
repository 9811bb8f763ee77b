// Types that charts and drawing tools share.
#pragma once

#include "platform/core/Types.h"

// Page files store these numbers: never change them. A tool's command is ID_TOOL_FIRST + its number.
namespace Tool {
enum : int {
    Current = -1,
    Pointer = 0,
    Trend = 1,
    Vertical = 2,
    Horizontal = 3,
    Parallels = 4,
    Retracement = 5,
    Gann = 6,
    FibArc = 7,
    FibFan = 8,
    FibSection = 9,
    RateBlock = 10,
    Regression = 11,
    Segment = 12,
    Inspector = 13,
    Eraser = 14,
    ArrowUp = 15,
    ArrowDown = 16,
    Rectangle = 17,
    Circle = 18,
    Note = 19,
    TimeSection = 20,
    Count,  // number of tools that the user can choose
    Correlation = 22,
};
}

constexpr UINT ID_TOOL_FIRST = 7150, ID_TOOL_LAST = 7172;
constexpr UINT ID_TOOL_CLEAR_ALL = 6208;
constexpr UINT ID_TOOL_TOGGLE_INSPECTOR = 6231;

// The kind of a chart decides which tools work in it.
enum class PaneKind {
    Plain,        // no tool works
    SmallCharts,  // only the pointer works
    Ticks,        // pointer and inspector work; snap keys choose the last price
    Bars,         // all tools work
};

// A bar and a value. A "bar" is whatever the chart steps through: a candle, a trade, a minute, a column.
struct CToolLogicPoint {
    int bar = 0;  // index from the oldest bar in the chart
    double value = 0;
    // `date` and `time` identify the bar even after bars were added or removed. If several bars have the same time,
    // `time` is a running number.
    int date = 0;
    int time = 0;
    double open = 0, high = 0, low = 0, close = 0;  // in the same unit as the values of the main area

    bool operator==(const CToolLogicPoint&) const = default;
};

// A place in a chart. Area 0 is the main area; the others follow from top to bottom.
struct ChartPlace {
    int area = 0;
    CToolLogicPoint point;

    bool operator==(const ChartPlace&) const = default;
};
