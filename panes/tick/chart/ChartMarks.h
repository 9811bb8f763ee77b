#pragma once

#include "panes/tick/chart/ChartPlan.h"

// A text, line or symbol inside the chart that is no curve.
struct ChartMark {
    enum Kind {
        Watermark,  // a large text behind everything, such as a warning that quotes are late
        Line,       // a line across the price area, behind the curves
        Star,       // a star at the right end of a Line
        Figure,     // a value beside its point
        Title,      // a name with a background
        Tag,        // a value with a background
        ArrowUp,
        ArrowDown,
    };

    Kind kind = Figure;
    CRect rect;
    CString text;
    int color = 0;
    CString tip{};

    bool operator==(const ChartMark&) const = default;
};

// Places all marks: high, low and largest volume, the names of benchmarks and indicator, the CDP levels, the user's
// orders and alerts, and an unusual trading state.
std::vector<ChartMark> PlaceChartMarks(const CChartDay& day, const ChartPlan& plan);

// Whether the curve runs through `rect`.
bool CoversCurve(const CChartDay& day, const ChartPlan& plan, const CRect& rect, CurveName name);

const CFontRef& GetMarkFont(const CTickModeData& settings, ChartMark::Kind kind);
