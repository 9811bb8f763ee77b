#pragma once

#include "panes/tick/chart/ChartPlan.h"

// What stands inside the chart beside its curves.
struct ChartMark {
    enum Kind {
        Watermark,  // behind everything
        Line,       // across the prices, behind the curves
        Star,       // at the right end of a Line
        Figure,     // a value beside its point
        Title,      // a name, on a box of the ground
        Tag,        // a value on a box of the ground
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

// High, low and largest volume, the names of benchmarks and indicator, the CDP levels, the user's orders and alerts,
// and an unusual state of trading.
std::vector<ChartMark> PlaceChartMarks(const CChartDay& day, const ChartPlan& plan);

// Whether the curve passes through the rectangle.
bool CoversCurve(const CChartDay& day, const ChartPlan& plan, const CRect& rect, CurveName name);

const CFontRef& GetMarkFont(const CTickModeData& settings, ChartMark::Kind kind);
