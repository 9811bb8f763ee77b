#pragma once

#include "panes/tick/chart/ChartPlan.h"

// A text inside the chart.
struct ChartMark {
    enum Kind {
        Figure,     // a value beside its point
        Title,      // a name, on a box of the ground
        Level,      // the star at the right end of a line across the prices
        Watermark,  // behind everything
    };

    Kind kind = Figure;
    CRect rect;
    CString text;
    int color = 0;
    CString tip{};

    bool operator==(const ChartMark&) const = default;
};

// High, low and largest volume, the names of benchmarks and indicator, the CDP levels, and an unusual state of trading.
std::vector<ChartMark> PlaceChartMarks(const CChartDay& day, const ChartPlan& plan);

const CFontRef& GetMarkFont(const CTickModeData& settings, ChartMark::Kind kind);
