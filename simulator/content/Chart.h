#pragma once

#include "simulator/content/Html.h"

namespace Content {

struct ChartSeries {
    CString name;
    std::vector<double> values;  // oldest first
    int decimals = 0;
};

// Columns from zero and a line over them, each on a scale of its own that the legend names. Either may be empty.
// It is a picture with a clear ground, which every engine shows in every colour style.
Html Chart(const ChartSeries& columns, const ChartSeries& line);

}  // namespace Content
