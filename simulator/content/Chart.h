#pragma once

#include "simulator/content/Html.h"

namespace Content {

struct ChartSeries {
    CString name;
    std::vector<double> values;  // the values to draw, the oldest first
    int decimals = 0;
};

// ChartSpan: the dates at both ends of a chart.
struct ChartSpan {
    Html first, last;
};

ChartSpan SpanOfRows(const std::vector<Cells>& newestFirst);

template <class Records>
ChartSpan SpanOf(const Records& oldestFirst)
{
    return std::empty(oldestFirst) ? ChartSpan()
                                   : ChartSpan{DateText(oldestFirst.front().date), DateText(oldestFirst.back().date)};
}

// Draws columns from zero and a line over them, each on a scale of its own that the legend names. Either may be empty.
// The chart is a picture with a transparent background, which suits every web engine and colour style.
Html Chart(const ChartSeries& columns, const ChartSeries& line, const ChartSpan& span);

}  // namespace Content
